import { Caller } from './Caller';
import { type Report, Samples } from './Samples';
import { startUnwatchedApp } from './startUnwatchedApp';

const RUNS = 7;

/**
 * The floor: the browser alone opens the microphone and makes an offer, or an answer, up to the first candidate. An
 * offer comes with the two sounds that a call starts at once, because opening the speaker holds up the microphone.
 */
async function negotiate() {
  const sounds = ['silence', 'waiting-new'].map((name) => new Audio(`audio/${name}.mp3`));
  const describe = async (connection: RTCPeerConnection, offer?: RTCSessionDescription) => {
    const candidate = new Promise((resolve) => connection.addEventListener('icecandidate', resolve));
    const start = performance.now();
    if (offer) await connection.setRemoteDescription(offer);
    else for (const sound of sounds) void sound.play();
    const [microphone] = (await navigator.mediaDevices.getUserMedia({ audio: true })).getTracks();
    connection.addTrack(microphone!);
    await connection.setLocalDescription();
    await candidate;
    const duration = performance.now() - start;
    microphone!.stop();
    return duration;
  };
  const [caller, callee] = [new RTCPeerConnection(), new RTCPeerConnection()];
  const offer = await describe(caller);
  for (const sound of sounds) sound.pause();
  const answer = await describe(callee, caller.localDescription!);
  caller.close();
  callee.close();
  return { offer, answer };
}

/** The first call after a start, the next one, and one that comes in; the browser's own part takes its turn each time. */
export async function benchCalls(): Promise<Report> {
  const app = await startUnwatchedApp();
  const caller = await Caller.create(app);
  const samples = new Samples();
  for (let run = 0; run < RUNS; run++) {
    await caller.start();
    const firstInvite = await caller.dial();
    await caller.endCall();
    const laterInvite = await caller.dial();
    await caller.endCall();
    const acceptance = await caller.accept();
    await caller.endCall();
    samples.add({ firstInvite, laterInvite, acceptance, ...(await app.page.evaluate(negotiate)) });
  }
  await app.close();
  return {
    rows: [
      ['Enter to INVITE at the PBX, first call', samples.ratio('firstInvite', 'offer', 'B'), '1.2 B'],
      ['Enter to INVITE at the PBX, later calls', samples.ratio('laterInvite', 'offer', 'B'), '1.2 B'],
      ['Accept to 200 OK at the PBX', samples.ratio('acceptance', 'answer', 'C'), '1.3 C'],
    ],
    notes: [
      `B ${samples.milliseconds('offer')}, the browser alone starts the call's two sounds, opens the microphone and makes an offer with one candidate`,
      `C ${samples.milliseconds('answer')}, the same for an answer; the app makes its answer while it still rings`,
    ],
  };
}
