/*
 * Commits the batches of a Write stream under the stream's user and answers each message, once
 * admission lets it through, with a fresh token.
 */
import type { Admission } from './admission';
import type { Database } from './database';
import { readMessage, zWriteRequest } from './schemas';
import type { OpenRpc } from './webChannel';

/** An empty handshake, then batches in order. */
export const openWrite =
  (database: Database, admission: Admission): OpenRpc =>
  (send, uid) => {
    let count = 0;
    return {
      message: async (message) => {
        const { writes } = readMessage(zWriteRequest, message);
        await admission.write(writes ?? []);
        const done = writes ? database.commitAs(uid, writes) : {};
        // The handshake counts too: it gets the encoded '1', and the first batch '2'.
        const streamToken = Buffer.from(String(++count)).toString('base64');
        send({ streamId: '1', streamToken, ...done });
      },
    };
  };
