/*
 * Keeps the targets of one Listen stream up to date. A target is added in `begin`, which waits for
 * admission, tries the read and sends the first result; from then on each database change makes
 * `sync` compare the concerned targets with what was last sent. Only the differences go out,
 * through one promise chain that keeps their order. An error ends the target it belongs to with a
 * REMOVE, and the others carry on.
 */
import type { z } from 'zod';
import type { Admission } from './admission';
import type { Database } from './database';
import type { StoredDocument } from './queries';
import { RpcError } from './rpcError';
import { readMessage, zListenRequest, zTarget } from './schemas';
import type { OpenRpc } from './webChannel';

interface Target {
  /** Of the document or the collection. */
  name: string;
  find(): StoredDocument[];
  concerns(collection: string): boolean;
  /** Update time by name: what the client was last told. */
  sent: Map<string, string>;
}

type AddedTarget = NonNullable<z.infer<typeof zListenRequest>['addTarget']>;

const encode = (text: string) => Buffer.from(text).toString('base64');

function readTarget(database: Database, uid: string | undefined, message: unknown): Omit<Target, 'sent'> {
  const wanted = readMessage(zTarget, message);
  if ('documents' in wanted) {
    const names = wanted.documents.documents;
    // The schema demands at least one name. The first stands for the whole target when admission
    // is asked.
    return {
      name: names[0]!,
      find: () =>
        names.flatMap((name) => {
          // Runs at every find, so rights are checked again with each sync and not just when the
          // target is added.
          database.authorize(uid, 'read', name);
          return database.find(name) ?? [];
        }),
      // The slash keeps `users` from matching `users2/a`. A document further down also matches its
      // outer collections; the sync that follows skips whatever has the same update time.
      concerns: (collection) => names.some((name) => name.startsWith(`${collection}/`)),
    };
  }
  const { parent, structuredQuery } = wanted.query;
  const { collectionId, allDescendants } = structuredQuery.from[0];
  return {
    name: `${parent}/${collectionId}`,
    find: () => database.query(uid, parent, structuredQuery),
    // A collection group takes any path that ends in its id, at whatever depth; a plain query
    // takes just the one collection.
    concerns: (collection) =>
      allDescendants ? collection.endsWith(`/${collectionId}`) : collection === `${parent}/${collectionId}`,
  };
}

/** Each target remembers what it last sent and is compared anew when its collection changes. */
export const openListen =
  (database: Database, admission: Admission): OpenRpc =>
  (sendNow, uid) => {
    const targets = new Map<number, Target>();
    /** Targets whose read a test holds up, which holds up no other. */
    const awaited = new Set<number>();

    let lastSent = Promise.resolve();
    /** Late when a test says so, but always in order. */
    const send = (message: object) => {
      // Asked for at the time of the call, not when the message's turn comes. The message then
      // waits for both its own admission and the one before it.
      const admitted = admission.news();
      lastSent = lastSent.then(() => admitted).then(() => sendNow(message));
    };

    /** The stream and its other targets go on. */
    const fail = (targetId: number, error: unknown) => {
      targets.delete(targetId);
      send({
        targetChange: { targetChangeType: 'REMOVE', targetIds: [targetId], cause: RpcError.from(error) },
      });
    };

    // The target must be in `targets`. If `a` and `b` were sent and find now gives a newer `a` and
    // a new `c`, then `a` and `c` go out as changes and `b` remains in `gone`.
    const sync = (targetId: number): boolean => {
      const { find, sent } = targets.get(targetId)!;
      const gone = new Set(sent.keys());
      let hasChanged = false;
      for (const document of find()) {
        gone.delete(document.name);
        if (sent.get(document.name) === document.updateTime) continue;
        sent.set(document.name, document.updateTime);
        send({ documentChange: { document, targetIds: [targetId] } });
        hasChanged = true;
      }
      for (const name of gone) {
        sent.delete(name);
        // A document that still exists has merely left the result, so it is sent along with the
        // removal; otherwise the client is told of a deletion.
        const document = database.find(name);
        const removedTargetIds = [targetId];
        send(
          document
            ? { documentChange: { document, removedTargetIds } }
            : { documentDelete: { document: name, readTime: database.now(), removedTargetIds } },
        );
        hasChanged = true;
      }
      return hasChanged;
    };

    /** Only a read time without targets makes the client show what it has. */
    const showAll = () => {
      const readTime = database.now();
      send({ targetChange: { readTime, resumeToken: encode(readTime) } });
    };

    const stop = database.onChange((changed) => {
      let hasChanged = false;
      // `fail` deletes the current entry during this loop, which a Map allows without skipping the
      // others.
      for (const [targetId, { concerns }] of targets) {
        try {
          // `sync` must run for every concerned target, even once `hasChanged` is true. The single
          // showAll afterwards lets the client show their changes together.
          if ([...changed].some(concerns) && sync(targetId)) hasChanged = true;
        } catch (error) {
          fail(targetId, error);
        }
      }
      if (hasChanged) showAll();
    });

    const begin = async (addTarget: AddedTarget) => {
      const { targetId, resumeToken } = addTarget;
      const targetIds = [targetId];
      let isWanted = true;
      try {
        const target = readTarget(database, uid, addTarget);
        awaited.add(targetId);
        await admission.read(target.name).finally(() => {
          // False if a removeTarget took the id out during the wait. That request has been
          // answered already, so neither a result nor an error may follow.
          isWanted = awaited.delete(targetId);
        });
        if (!isWanted) return;
        // A trial whose result is dropped: a read that throws must end in the catch, before ADD is
        // sent. With no await from here to `sync`, both see the same data.
        target.find();
        targets.set(targetId, { ...target, sent: new Map() });
      } catch (error) {
        if (isWanted) fail(targetId, error);
        return;
      }
      // The order matters to the client: ADD, then the documents, then CURRENT to say that the
      // result is complete. `sent` starts empty, so `sync` sends everything found.
      send({ targetChange: { targetChangeType: 'ADD', targetIds } });
      // In place of resuming, the client forgets what it had and takes the full result.
      if (resumeToken) send({ targetChange: { targetChangeType: 'RESET', targetIds } });
      sync(targetId);
      const readTime = database.now();
      send({
        targetChange: { targetChangeType: 'CURRENT', targetIds, readTime, resumeToken: encode(readTime) },
      });
      showAll();
    };

    return {
      close: stop,
      message: async (message) => {
        const { addTarget, removeTarget } = readMessage(zListenRequest, message);
        if (removeTarget) {
          const targetIds = [removeTarget];
          // The client counts the answers to its requests.
          if (awaited.delete(removeTarget)) send({ targetChange: { targetChangeType: 'ADD', targetIds } });
          targets.delete(removeTarget);
          send({ targetChange: { targetChangeType: 'REMOVE', targetIds } });
        }
        // Not awaited, so that a read held up by admission doesn't block the stream's next
        // messages.
        if (addTarget) void begin(addTarget);
      },
    };
  };
