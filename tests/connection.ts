/** A peer connection that never connects. Live rooms of simulated hosts play a video instead. */
export class Connection extends EventTarget {
  iceGatheringState = 'complete'
  localDescription = { sdp: 'offer' }
  addTransceiver() {}
  async createOffer() {}
  async setLocalDescription() {}
  close() {}
}
