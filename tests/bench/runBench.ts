/*
 * Looks up measuring functions by name, runs the chosen ones in turn and prints their rows as one
 * table with the notes below. Until the last group is through, nothing but progress lines is
 * printed, so a group that throws leaves no table.
 */
import { benchCalls } from './measureCalls';
import { benchContacts } from './measureContacts';
import { benchHeap } from './measureHeap';
import { benchInbox, benchThreadSwitches } from './measureInbox';
import { benchDistantStart, benchStart } from './measureStart';
import type { Report, Row } from './Samples';

const GROUPS: Record<string, () => Promise<Report>> = {
  start: benchStart,
  distant: benchDistantStart,
  calls: benchCalls,
  memory: benchHeap,
  contacts: benchContacts,
  inbox: benchInbox,
  threads: benchThreadSwitches,
};

/** Prints how quick the app is: the named groups, or all. */
export async function runBench(names: string[]): Promise<void> {
  const all = Object.keys(GROUPS);
  const unknown = names.find((name) => !all.includes(name));
  if (unknown) throw new Error(`There is no group "${unknown}". The groups are: ${all.join(', ')}`);

  const reports: Report[] = [];
  // An empty list means all groups, in the order of GROUPS. Each is awaited before the next
  // starts, so that no two measure at once.
  for (const name of names.length > 0 ? names : all) {
    console.log(`Measuring ${name} …`);
    reports.push(await GROUPS[name]!());
  }
  const rows: Row[] = [['', 'now', 'aim'], ...reports.flatMap((report) => report.rows)];
  console.log();
  for (const [name, now, aim = ''] of rows) console.log(name.padEnd(52), now.padStart(16), aim.padStart(8));
  console.log(`\n${reports.flatMap(({ notes = [] }) => notes).join('\n')}`);
}
