import { setTimeout as wait } from 'node:timers/promises';
import type { Row } from './Samples';
import type { UnwatchedPage } from './UnwatchedPage';

type HeapSnapshot = {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
};

/** Kilobytes by kind. */
export type HeapWeight = { objects: number; texts: number; code: number };

/**
 * What the page holds at rest. Texts are weighed apart from objects, because the log keeps its lines until there are
 * 1,000, and so are compiled code and hidden classes, because the browser goes on optimising for many hundred rounds:
 * either would hide a leak or pass for one.
 */
export async function weighHeap(page: UnwatchedPage): Promise<HeapWeight> {
  await wait(2000);
  const { snapshot, nodes }: HeapSnapshot = JSON.parse(await page.takeHeapSnapshot());
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [typeAt, sizeAt] = [fields.indexOf('type'), fields.indexOf('self_size')];
  const weight = { objects: 0, texts: 0, code: 0 };
  for (let node = 0; node < nodes.length; node += fields.length) {
    const type = types[0][nodes[node + typeAt]!];
    // Outside the script's heap, and mostly what the debugger keeps of each request.
    if (type === 'native') continue;
    const isCode = type === 'code' || type === 'object shape';
    const kind = isCode ? 'code' : type?.includes('string') ? 'texts' : 'objects';
    weight[kind] += nodes[node + sizeAt]! / 1024;
  }
  return weight;
}

/** Tells what each of the rounds between two weighings left behind. */
export function reportGrowth(round: string, rounds: number, before: HeapWeight, after: HeapWeight): Row[] {
  const growth = (kind: keyof HeapWeight) => `${((after[kind] - before[kind]) / rounds).toFixed(1)} KB`;
  return [
    [`Heap growth per ${round}: objects`, growth('objects'), 'none'],
    ['… texts, with up to 1,000 lines of the log', growth('texts')],
    ['… compiled code and hidden classes', growth('code')],
  ];
}
