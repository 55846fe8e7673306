/*
 * Flattens a browser's statistics report, a map of entries that refer to each other by id, into
 * one WebRTCStatsSnapshot. The first entry of each type is picked in a single pass, then codec,
 * transport and media source are looked up through the ids it holds. Values go through
 * toNumberOrNull or textOrNull, so a missing entry, a broken link or a value of the wrong kind
 * ends as null and doesn't throw. No state is kept between calls.
 */
import type {
  CodecStats,
  MediaSourceStats,
  TransportStats,
  WebRTCStatsSnapshot,
} from './WebRTCStatsSnapshot';

type Entry = Record<string, unknown>;

function toNumberOrNull(value: unknown): number | null {
  // Has to come before the conversion, as Number(null) is 0 and would pass for a real figure.
  if (value === undefined || value === null) return null;
  const number = Number(value);
  // Text that holds a number is accepted: "0.01" gives 0.01, while "abc" gives null.
  return Number.isNaN(number) ? null : number;
}

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

/** Takes the named fields as numbers, or null where the browser doesn't give them. */
const numbers = <const Name extends string>(entry: Entry | undefined, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, toNumberOrNull(entry?.[name])])) as Record<
    Name,
    number | null
  >;

/** The figures of the first stream in each direction, as this side and the far side see them. */
export function extractWebRTCStats(report: RTCStatsReport): WebRTCStatsSnapshot {
  const firstOfType = new Map<string, Entry>();
  report.forEach((entry: RTCStats & Entry) => {
    // Later entries of a type are ignored, so with two inbound streams the one listed first
    // supplies the figures.
    if (!firstOfType.has(entry.type)) firstOfType.set(entry.type, entry);
  });
  // Takes any value as an id and answers undefined if it isn't text or leads nowhere, so lookups
  // can be chained without checks in between.
  const find = (id: unknown) => (typeof id === 'string' ? (report.get(id) as Entry | undefined) : undefined);
  // The four entries are picked by type alone. They describe the same streams as long as the
  // report holds one stream per direction.
  const inbound = firstOfType.get('inbound-rtp');
  const outbound = firstOfType.get('outbound-rtp');
  const remoteInbound = firstOfType.get('remote-inbound-rtp');
  const remoteOutbound = firstOfType.get('remote-outbound-rtp');
  // The outbound level is read from the media source that the stream names by id. Without that
  // link it is null, and so is mediaSource.
  const mediaSource = extractMediaSource(find(outbound?.mediaSourceId));
  // Both links exist on all four kinds of entry, so they are followed in one place; an absent
  // entry gives null for each.
  const common = (entry: Entry | undefined) => ({
    codec: extractCodec(find(entry?.codecId)),
    transport: extractTransportStats(entry, find),
  });
  return {
    inboundRtp: {
      ...common(inbound),
      ...numbers(
        inbound,
        'audioLevel',
        'bytesReceived',
        'concealedSamples',
        'concealmentEvents',
        'insertedSamplesForDeceleration',
        'jitter',
        'jitterBufferDelay',
        'jitterBufferEmittedCount',
        'packetsLost',
        'packetsReceived',
        'removedSamplesForAcceleration',
        'silentConcealedSamples',
        'totalAudioEnergy',
        'totalSamplesDuration',
        'totalSamplesReceived',
        'timestamp',
        'lastPacketReceivedTimestamp',
      ),
    },
    outboundRtp: {
      ...common(outbound),
      ...numbers(
        outbound,
        'bytesSent',
        'packetsSent',
        'retransmittedBytesSent',
        'retransmittedPacketsSent',
        'timestamp',
      ),
      mediaSource,
      audioLevel: mediaSource?.audioLevel ?? null,
    },
    remoteInboundRtp: {
      ...common(remoteInbound),
      ...numbers(
        remoteInbound,
        'fractionLost',
        'jitter',
        'packetsLost',
        'roundTripTime',
        'roundTripTimeMeasurements',
        'totalRoundTripTime',
      ),
    },
    remoteOutboundRtp: {
      ...common(remoteOutbound),
      ...numbers(remoteOutbound, 'bytesSent', 'packetsSent', 'reportsSent'),
    },
  };
}

/**
 * Null means that no codec entry was found; a codec with unknown details is an object with null
 * fields.
 */
function extractCodec(codec: Entry | undefined): CodecStats | null {
  return codec ? { mimeType: textOrNull(codec.mimeType), ...numbers(codec, 'clockRate') } : null;
}

function extractMediaSource(source: Entry | undefined): MediaSourceStats | null {
  if (!source) return null;
  return {
    kind: textOrNull(source.kind),
    ...numbers(source, 'audioLevel', 'totalAudioEnergy', 'totalSamplesDuration'),
  };
}

function extractTransportStats(
  rtp: Entry | undefined,
  find: (id: unknown) => Entry | undefined,
): TransportStats | null {
  // Follows the ids from stream to transport, then to the selected candidate pair and on to its
  // two candidates.
  const transport = find(rtp?.transportId);
  const pair = find(transport?.selectedCandidatePairId);
  // Without a selected pair the transport's own counters are dropped too, since the type requires
  // the pair.
  if (!transport || !pair) return null;
  // A missing candidate is milder than a missing pair: its text fields become null and the rest
  // stays.
  const local = find(pair.localCandidateId);
  const remote = find(pair.remoteCandidateId);
  return {
    ...numbers(
      transport,
      'selectedCandidatePairChanges',
      'bytesSent',
      'packetsSent',
      'bytesReceived',
      'packetsReceived',
    ),
    selectedCandidatePair: {
      ...numbers(
        pair,
        'bytesSent',
        'bytesReceived',
        'totalRoundTripTime',
        'currentRoundTripTime',
        'availableOutgoingBitrate',
        'requestsReceived',
        'requestsSent',
        'responsesReceived',
        'responsesSent',
        'consentRequestsSent',
      ),
      localCandidate: {
        networkType: textOrNull(local?.networkType),
        candidateType: textOrNull(local?.candidateType),
        protocol: textOrNull(local?.protocol),
        relayProtocol: textOrNull(local?.relayProtocol),
      },
      remoteCandidate: {
        candidateType: textOrNull(remote?.candidateType),
        protocol: textOrNull(remote?.protocol),
      },
    },
  };
}
