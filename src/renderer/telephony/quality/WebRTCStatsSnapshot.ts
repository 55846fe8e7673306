/**
 * Gives the statistics of a peer connection a fixed shape, in which null stands for a figure that
 * wasn't available and so stays distinct from a real 0. extractWebRTCStats fills it, and
 * WebRTCStatsAnalyzer reads a few of its figures on each sample. inboundRtp and outboundRtp are
 * this side's view of the two streams; the remote groups are the far side's view of the same
 * traffic.
 */
type Count = number | null;
type Text = string | null;

export interface CodecStats {
  mimeType: Text;
  clockRate: Count;
}

export interface MediaSourceStats {
  kind: Text;
  audioLevel: Count;
  totalAudioEnergy: Count;
  totalSamplesDuration: Count;
}

export interface TransportStats {
  selectedCandidatePairChanges: Count;
  bytesSent: Count;
  packetsSent: Count;
  bytesReceived: Count;
  packetsReceived: Count;
  /**
   * Not nullable: without a selected pair the whole TransportStats is null.
   */
  selectedCandidatePair: {
    bytesSent: Count;
    bytesReceived: Count;
    totalRoundTripTime: Count;
    currentRoundTripTime: Count;
    availableOutgoingBitrate: Count;
    requestsReceived: Count;
    requestsSent: Count;
    responsesReceived: Count;
    responsesSent: Count;
    consentRequestsSent: Count;
    localCandidate: { networkType: Text; candidateType: Text; protocol: Text; relayProtocol: Text };
    remoteCandidate: { candidateType: Text; protocol: Text };
  };
}

/** The figures of a peer connection at one moment. Names and units are those of the WebRTC statistics API. */
export interface WebRTCStatsSnapshot {
  inboundRtp: {
    audioLevel: Count;
    bytesReceived: Count;
    codec: CodecStats | null;
    concealedSamples: Count;
    concealmentEvents: Count;
    insertedSamplesForDeceleration: Count;
    /**
     * Seconds, like the other durations here, whereas the quality record holds milliseconds.
     */
    jitter: Count;
    jitterBufferDelay: Count;
    jitterBufferEmittedCount: Count;
    packetsLost: Count;
    packetsReceived: Count;
    removedSamplesForAcceleration: Count;
    silentConcealedSamples: Count;
    totalAudioEnergy: Count;
    totalSamplesDuration: Count;
    totalSamplesReceived: Count;
    transport: TransportStats | null;
    timestamp: Count;
    lastPacketReceivedTimestamp: Count;
  };
  outboundRtp: {
    bytesSent: Count;
    codec: CodecStats | null;
    mediaSource: MediaSourceStats | null;
    /** The level at the media source, before it is encoded. */
    audioLevel: Count;
    packetsSent: Count;
    retransmittedBytesSent: Count;
    retransmittedPacketsSent: Count;
    transport: TransportStats | null;
    timestamp: Count;
  };
  /**
   * What the far side received of the stream sent from here, so packetsLost counts outbound
   * packets.
   */
  remoteInboundRtp: {
    codec: CodecStats | null;
    fractionLost: Count;
    jitter: Count;
    packetsLost: Count;
    roundTripTime: Count;
    roundTripTimeMeasurements: Count;
    totalRoundTripTime: Count;
    transport: TransportStats | null;
  };
  /**
   * What the far side says it sent, the counterpart of inboundRtp.
   */
  remoteOutboundRtp: {
    bytesSent: Count;
    codec: CodecStats | null;
    packetsSent: Count;
    reportsSent: Count;
    transport: TransportStats | null;
  };
}
