/** Connects nobody: rooms of the portal's own people run from a video. */
export class Connection extends EventTarget {
  iceGatheringState = 'complete'
  localDescription = { sdp: 'offer' }
  addTransceiver() {}
  async createOffer() {}
  async setLocalDescription() {}
  close() {}
}
