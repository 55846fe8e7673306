import type { Admission } from './admission';
import type { Database } from './database';
import type { OpenRpc } from './webChannel';
import { nameOf, type Write } from './writes';

/** An empty handshake, then batches in order. */
export const openWrite =
  (database: Database, admission: Admission): OpenRpc<{ writes?: Write[] }> =>
  (send, uid) => {
    let count = 0;
    return {
      message: async ({ writes }) => {
        await admission.write(writes ?? []);
        for (const write of writes ?? []) database.authorize(uid, 'write', nameOf(write));
        const done = writes ? database.commit(writes) : {};
        const streamToken = Buffer.from(String(++count)).toString('base64');
        send({ streamId: '1', streamToken, ...done });
      },
    };
  };
