import type { DataConnection, Peer } from 'peerjs'

/** How many addresses another player may tell for one connection. The browser keeps and tries all of them. */
const MAX_ADDRESSES = 100

/** Keeps strangers from filling the memory of this page with what they send through the signalling server. */
export function limitSignals(peer: Peer): void {
  // PeerJS would keep messages about unknown connections as long as the page is open.
  Object.assign(peer, { _storeMessage() {} })
  peer.on('connection', limitAddresses)
}

/** Ignores all messages about an incoming connection except the first addresses, even after it has opened. */
function limitAddresses(connection: DataConnection): void {
  const handleMessage = connection.handleMessage.bind(connection)
  let addresses = 0
  connection.handleMessage = async (message) => {
    if (`${message.type}` === 'CANDIDATE' && ++addresses <= MAX_ADDRESSES) await handleMessage(message)
  }
}
