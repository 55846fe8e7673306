import type { Page } from 'playwright-core';

declare global {
  var microphoneTracks: MediaStreamTrack[];
  var peerConnections: RTCPeerConnection[];
  var playedElements: Set<HTMLMediaElement>;
}

/** Runs in the page before the app, and keeps hold of its microphones, peer connections and sounds. */
export function watchMedia() {
  globalThis.microphoneTracks = [];
  globalThis.playedElements = new Set();
  const { getUserMedia } = MediaDevices.prototype;
  MediaDevices.prototype.getUserMedia = async function (constraints) {
    const stream = await getUserMedia.call(this, constraints);
    microphoneTracks.push(...stream.getTracks());
    return stream;
  };
  globalThis.peerConnections = [];
  globalThis.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      peerConnections.push(this);
    }
  };
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    playedElements.add(this);
    // A short ringtone would be over before a busy machine looks.
    if (this.src.includes('/ringtones/')) this.loop = true;
    return play.call(this);
  };
}

export const openMicrophones = (page: Page) =>
  page.evaluate(() =>
    microphoneTracks
      .filter(({ readyState }) => readyState === 'live')
      .map((track) => ({ name: track.label, ...track.getSettings() })),
  );

/** What can be heard now, as "file on device"; the far side is "voice". */
export const audibleSounds = (page: Page) =>
  page.evaluate(async () => {
    const outputs = (await navigator.mediaDevices.enumerateDevices()).filter(
      ({ kind }) => kind === 'audiooutput',
    );
    return [...playedElements]
      .filter(({ paused, src }) => !paused && !src.endsWith('silence.mp3'))
      .map(({ src, srcObject, sinkId }) => {
        const device = outputs.find(({ deviceId }) => deviceId === (sinkId || 'default'));
        return `${srcObject ? 'voice' : src.split('/').at(-1)} on ${device?.label}`;
      })
      .sort();
  });

/** Resolves once the level meter has both risen and fallen: the browser's test microphone beeps. */
export async function meterMoves(page: Page) {
  const level = "Number.parseFloat(document.getElementById('micRect')?.getAttribute('width'))";
  await page.waitForFunction(`${level} > 4`);
  await page.waitForFunction(`${level} < 2`);
}
