import type { Requests } from '../requests';
import { ROOT } from './database';
import { fromFields } from './plain';
import { RpcError } from './rpcError';
import { nameOf, type Write } from './writes';

/** Lets tests steer the app's reads and writes like any request. A refusal is one that the client doesn't retry. */
export function createAdmission(requests: Requests) {
  const admit = (method: string, name: string, body: string) =>
    requests.admit(method, name.replace(ROOT, ''), body).catch(() => {
      throw new RpcError('PERMISSION_DENIED', 'Refused');
    });
  const describe = ({ update }: Write) => (update ? JSON.stringify(fromFields(update.fields ?? {})) : '');

  return {
    read: (name: string) => admit('READ', name, ''),
    /** For whatever a listener is told. */
    news: () => requests.admit('NEWS', ''),
    write: (writes: Write[]) =>
      Promise.all(writes.map((write) => admit('WRITE', nameOf(write), describe(write)))),
  };
}

export type Admission = ReturnType<typeof createAdmission>;
