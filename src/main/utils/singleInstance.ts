import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { StartError } from '../host/host';

const HAND_OVER_TRIES = 100;

/**
 * One running program per user. Resolves to false when there is one already, which then has got the link.
 * `onStart` hears of each later start, with its link or an empty text.
 */
export async function claimInstance(
  privateFolder: string,
  link: string,
  onStart: (link: string) => void,
): Promise<boolean> {
  const socketFile = join(privateFolder, 'parlona.sock');
  for (let tries = 0; tries < HAND_OVER_TRIES; tries++) {
    if (await takeLock(socketFile)) {
      rmSync(socketFile, { force: true });
      const server = createServer((socket) => void text(socket).then(onStart, () => {}));
      await once(server.listen(socketFile).unref(), 'listening');
      return true;
    }
    // The holder of the lock may not be listening yet, or may just be ending.
    if (await handOver(socketFile, link)) return false;
    await wait(50);
  }
  throw new StartError("Parlona is running already, but doesn't answer.");
}

/** An abstract socket is taken atomically and ends with its process. It has no owner, so links use the file. */
function takeLock(socketFile: string): Promise<boolean> {
  const name = `\0parlona-${createHash('sha256').update(socketFile).digest('hex')}`;
  const lock = createServer((socket) => socket.destroy());
  return once(lock.listen(name).unref(), 'listening').then(
    () => true,
    () => false,
  );
}

const handOver = (socketFile: string, link: string): Promise<boolean> =>
  once(connect(socketFile).end(link), 'finish').then(
    () => true,
    () => false,
  );
