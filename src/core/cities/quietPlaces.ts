/** References of landmarks that commemorate the dead. Finding them isn't cheered, and the dove stays silent there. */
export const quietPlaces: ReadonlySet<string> = new Set([
  'node/99500000010', // National Monument, Amsterdam
  'way/99500000025', // Anne Frank House
  'node/99100000004', // The Cenotaph
  'node/99100000048', // RAF Bomber Command Memorial
  'node/99100000116', // Tower Hill Memorial
  'node/99100000149', // Crossbones Graveyard
  'node/99100000236', // Stairway to Heaven Memorial
  'way/99200000044', // Prison Ship Martyrs' Monument
  'way/99200000050', // National September 11 Memorial
  'node/99300000005', // Deportation Memorial
  'relation/99300000100', // Père Lachaise Cemetery
])
