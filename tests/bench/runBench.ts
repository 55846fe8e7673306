import { startApp } from '../browser/harness';
import { Caller } from './Caller';
import { measureCalls } from './measureCalls';
import { measureHeap } from './measureHeap';
import { measureBareClient, measureInbox, measureInboxHeap } from './measureInbox';
import { measureSearch } from './measureSearch';
import { measureStart } from './measureStart';
import { Samples } from './Samples';
import { SipWatch } from './SipWatch';

/** Prints how quick the app is, in units that mean the same on any machine. */
export async function runBench(): Promise<void> {
  const app = await startApp();
  const sip = new SipWatch(app.service);
  const samples = new Samples();
  console.log('Measuring the start …');
  await measureStart(app, sip, samples);
  console.log('Measuring calls …');
  const caller = await Caller.create(app, sip);
  await measureCalls(app.page, caller, samples);
  console.log('Measuring memory …');
  const heap = await measureHeap(app, caller);
  console.log('Measuring the inbox …');
  await measureInbox(app, samples);
  const inboxHeap = await measureInboxHeap(app);
  console.log('Measuring searches …');
  await measureSearch(app, samples);
  await app.close();
  await measureBareClient(samples);

  const ratio = (name: string, yardstick: string) =>
    (samples.median(name) / samples.median(yardstick)).toFixed(1);
  const milliseconds = (name: string) => `${samples.median(name).toFixed(0)} ms`;
  // The browser tells only of tasks above 50 ms.
  const task = (name: string) => `${Math.max(50, samples.median(name)).toFixed(0)} ms`;
  const rows = [
    ['', 'now', 'aim'],
    ['Navigation to a view one can dial from', `${ratio('view', 'empty')} A`, '3 A'],
    ['Navigation to registered at the PBX', `${ratio('registered', 'empty')} A`, '5 A'],
    ['Enter to INVITE at the PBX, first call', `${ratio('firstInvite', 'offer')} B`, '1.2 B'],
    ['Enter to INVITE at the PBX, later calls', `${ratio('laterInvite', 'offer')} B`, '1.2 B'],
    ['Accept to 200 OK at the PBX', `${ratio('acceptance', 'answer')} C`, '1.3 C'],
    ['Script and style before that view, gzip', `${samples.median('kilobytes').toFixed(0)} KB`, '500 KB'],
    ['Heap growth per call, after collection', `${heap.toFixed(0)} KB`, 'none'],
    ['Answer to results, 10,000 contacts', milliseconds('search'), '100 ms'],
    ['Longest task of such a search', task('longestTask'), '50 ms'],
    ['Click to rows of 1,000 calls, less 240 ms', `${ratio('inboxRows', 'delivery')} D`, '1.3 D'],
    ['Longest task while that inbox opens', task('openingTask'), '50 ms'],
    ['Longest task while one call changes', task('changeTask'), '50 ms'],
    ['Longest task while it is scrolled', task('scrollTask'), '50 ms'],
    ['Heap growth per switch of thread', `${inboxHeap.toFixed(1)} KB`, 'none'],
  ];
  console.log();
  for (const [name, now, aim] of rows) console.log(name!.padEnd(42), now!.padStart(8), aim!.padStart(8));
  console.log(`
A ${milliseconds('empty')}, from navigation to the first text of an empty React page
B ${milliseconds('offer')}, an offer with all its candidates, by the browser alone
C ${milliseconds('answer')}, the answer to such an offer
D ${milliseconds('delivery')}, the same 1,000 calls from the bare database client on an empty page`);
}
