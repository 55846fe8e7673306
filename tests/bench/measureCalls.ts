import type { Page } from 'playwright-core';
import type { Caller } from './Caller';
import type { Samples } from './Samples';

const RUNS = 7;

/** What the browser alone needs to make an offer, and to answer one, until ICE gathering is complete. */
async function negotiate() {
  const describe = async (connection: RTCPeerConnection) => {
    const isComplete = new Promise<void>((resolve) => {
      connection.onicegatheringstatechange = () => {
        if (connection.iceGatheringState === 'complete') resolve();
      };
    });
    await connection.setLocalDescription();
    await isComplete;
  };
  const [caller, callee] = [new RTCPeerConnection(), new RTCPeerConnection()];
  caller.addTransceiver('audio');
  const start = performance.now();
  await describe(caller);
  const offered = performance.now();
  await callee.setRemoteDescription(caller.localDescription!);
  await describe(callee);
  const answered = performance.now();
  caller.close();
  callee.close();
  return { offer: offered - start, answer: answered - offered };
}

/** The first call after a start, the next one, and one that comes in; the browser's own part takes its turn each time. */
export async function measureCalls(page: Page, caller: Caller, samples: Samples): Promise<void> {
  for (let run = 0; run < RUNS; run++) {
    await caller.start();
    const firstInvite = await caller.dial();
    await caller.endCall();
    const laterInvite = await caller.dial();
    await caller.endCall();
    const acceptance = await caller.accept();
    await caller.endCall();
    samples.add({ firstInvite, laterInvite, acceptance, ...(await page.evaluate(negotiate)) });
  }
}
