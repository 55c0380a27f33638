/** Defaults of birds and wires. Angles are radians. */
export const birdDefaults = {
  // The flocks: far away, in front of the signs, and close to the viewer
  pigeonCount: 30,
  pigeonScale: 0.75,
  pigeonX: -0.5,
  pigeonY: 5,
  pigeonZ: -13.5,
  pigeonSpreadX: 22,
  pigeonSpreadY: 2,
  pigeonSpreadZ: 8,
  pigeonSeed: 42,

  fgPigeonCount: 19,
  fgPigeonScale: 0.41,
  fgPigeonX: 5,
  fgPigeonY: 3,
  fgPigeonZ: -1.5,
  fgPigeonSpreadX: 13,
  fgPigeonSpreadY: 6,
  fgPigeonSpreadZ: 4,
  fgPigeonSeed: 123,

  closePigeonCount: 10,
  closePigeonScale: 1.15,
  closePigeonX: 2,
  closePigeonY: 1.5,
  closePigeonZ: -1.5,
  closePigeonSpreadX: 8,
  closePigeonSpreadY: 4,
  closePigeonSpreadZ: 2,
  closePigeonSeed: 4274,

  // The posed bird in front
  pigeonSilhouetteModel: './models/pigeon-posed-1772381290650.glb',
  pigeonSilhouetteVtuberLook: false, // feathers with a texture and lights of their own
  pigeonSilhouetteBaseColor: '#464444',
  pigeonSilhouetteRoughness: 1,
  pigeonSilhouetteMetalness: 1,
  pigeonSilhouetteEmissive: '#000000',
  pigeonSilhouetteRimColor: '#ffffff',
  pigeonSilhouetteRimStrength: 1.238,
  pigeonSilhouetteRimPower: 3.464,
  pigeonSilhouetteRimAngle: 0, // degrees
  pigeonSilhouetteAmbientColor: '#ffffff',
  pigeonSilhouetteAmbientIntensity: 2,
  pigeonSilhouetteKeyColor: '#ffffff',
  pigeonSilhouetteKeyIntensity: 3,
  pigeonSilhouetteKeyX: 5, // only the direction counts
  pigeonSilhouetteKeyY: -5,
  pigeonSilhouetteKeyZ: 5,
  pigeonSilhouetteX: 0.17542817652584985,
  pigeonSilhouetteY: 0.2641456298343024,
  pigeonSilhouetteZ: 0.4999999999999991,
  pigeonSilhouetteScale: 0.34,
  pigeonSilhouetteRotX: 0,
  pigeonSilhouetteRotY: 0.8884073464102102,
  pigeonSilhouetteColor: '#000000',
  pigeonSilhouetteGlow: false,
  pigeonSilhouetteGlowSize: 2.5, // multiple of the bird's size
  pigeonSilhouetteGlowColor: '#ffffff',
  pigeonSilhouetteGlowIntensity: 0.7,
  pigeonBodyTintEnabled: false,
  pigeonBodyTintColor: '#ffffff',
  pigeonBodyTintMinY: -0.3, // height in the model; outside the band it is black
  pigeonBodyTintMaxY: 0.5,
  pigeonBodyTintBlend: 0.05,

  // The bird in flight, and its coo
  flyingPigeonX: -0.014064696957124867,
  flyingPigeonY: 0.7183925334340002,
  flyingPigeonZ: 0.4999999999999991,
  flyingPigeonScale: 5.5,
  flyingPigeonRotX: 0,
  flyingPigeonRotY: -2.8815926535897924,
  flyingPigeonRotZ: 0,
  flyingPigeonFrame: 0.59, // share of the wing beat
  flyingPigeonColor: '#000000',
  flyingPigeonRoughness: 0.3,
  showFlyingPigeonCoo: true,
  flyingPigeonCooOffsetX: 0.4, // distance from the bird
  flyingPigeonCooOffsetY: -0.85,
  flyingPigeonCooOffsetZ: -3.15,
  flyingPigeonCooRotX: 3.05840734641021,
  flyingPigeonCooRotY: -0.391592653589793,
  flyingPigeonCooRotZ: -0.991592653589793,
  flyingPigeonCooSpread: 0.6,
  flyingPigeonCooSize: 5.8,
  flyingPigeonCooColor: '#ffffff',
  flyingPigeonCooOpacity: 1,

  wiresX: -8.5,
  wiresY: 6,
  wiresZ: -3,
  wiresSag: 2.4,

  perchWireY: 0,
  perchWireZ: 0.5,
  perchWireSag: 1.2,
  perchWireRadius: 0.015,
  perchWireColor: '#1a1a1a',

  showPerchedPigeons: true,
  perchedPigeonCount: 20,
  perchedPigeonScale: 0.5,
  perchedPigeonColor: '#000000',
  perchedPigeonOffsetY: 0.64,
  perchedPigeonRotY: Math.PI,
  perchedPigeonTMin: 0.15, // share of the wire
  perchedPigeonTMax: 0.85,
  perchedPigeonCluster: 0.9, // share of birds that sit together
  perchedPigeonClusterGap: 0.12,
  perchedPigeonSeed: 42,
}
