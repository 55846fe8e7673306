import type { RunningApp } from '../browser/harness';

type HeapSnapshot = {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
};

/**
 * Kilobytes that the page holds at rest. Compiled code is weighed apart: the browser goes on optimising for many
 * hundred rounds, which would hide a leak or pass for one.
 */
export async function weighHeap({ page, context }: RunningApp): Promise<{ data: number; code: number }> {
  const devTools = await context.newCDPSession(page);
  await page.waitForTimeout(2000);
  const chunks: string[] = [];
  devTools.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await devTools.send('HeapProfiler.takeHeapSnapshot');
  await devTools.detach();

  const { snapshot, nodes }: HeapSnapshot = JSON.parse(chunks.join(''));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [typeAt, sizeAt] = [fields.indexOf('type'), fields.indexOf('self_size')];
  const weight = { data: 0, code: 0 };
  for (let node = 0; node < nodes.length; node += fields.length) {
    const type = types[0][nodes[node + typeAt]!];
    // Outside the script's heap, and mostly what the debugger keeps of each request.
    if (type !== 'native') weight[type === 'code' ? 'code' : 'data'] += nodes[node + sizeAt]! / 1024;
  }
  return weight;
}
