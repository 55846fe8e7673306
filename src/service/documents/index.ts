/*
 * Offers one document database through two doors: a REST route for single operations, and channels
 * for the Listen and Write streams. Writes from either wait on the same admission object before
 * they reach the shared Database. Code within the service takes a third way, with plain objects
 * and paths below the root; these become full names and typed values on the way in, and are turned
 * back on the way out.
 */
import type { BackEnd, Documents } from '../backEnd';
import { Refusal } from '../http';
import type { Requests } from '../requests';
import { route } from '../router';
import type { Keep } from '../state';
import { createAdmission } from './admission';
import { Database, ROOT } from './database';
import { openListen } from './liveQueries';
import { fromFields, toFields, toValue } from './plain';
import { RpcError } from './rpcError';
import type { Rules } from './rules';
import { zRestRequest } from './schemas';
import { openWrite } from './streamingWrites';
import { writeField } from './values';
import { type ReadUid, WebChannels } from './webChannel';

export interface DocumentBackEnd extends BackEnd, Documents {
  /** Calls back with the paths of the collections in which something has changed. */
  onChange(listener: (collections: string[]) => void): () => void;
  /** Ends the open streams whose token is no longer good. */
  checkStreams(): void;
}

interface Options {
  projectId: string;
  rules: Rules;
  readUid: ReadUid;
  keep: Keep;
  requests: Requests;
}

export function createDocuments({ projectId, rules, readUid, keep, requests }: Options): DocumentBackEnd {
  const database = new Database(rules, keep('documents', new Map()));
  const admission = createAdmission(requests);
  const channels = new WebChannels(readUid);
  const streams = { Listen: openListen(database, admission), Write: openWrite(database, admission) };
  const root = `projects/${projectId}/databases/(default)/documents/`;
  const relative = (name: string) => name.replace(ROOT, '');

  const rest = route(
    'POST /v1/projects/:project/databases/:path{.+}',
    { body: zRestRequest },
    async ({ person, params, body }) => {
      // The greedy first group splits at the last colon:
      // `projects/p/databases/(default)/documents:commit` gives a parent that ends in `documents`
      // and the method `commit`.
      const [, parent, method] =
        /^(.+):(\w+)$/.exec(`projects/${params.project}/databases/${params.path}`) ?? [];
      if (!parent || !method) throw new Refusal(404, { message: 'No such operation' });
      try {
        await admission.write(body.writes ?? []);
        return database.rest(method, parent, body, person.uid);
      } catch (error) {
        // Only an RpcError is an answer to the client, sent as 400 with its code and status.
        // Anything else goes on as it was thrown.
        throw error instanceof RpcError ? new Refusal(400, { error }) : error;
      }
    },
  );

  return {
    routes: [rest],
    async handle(request, response, url) {
      const stream = /^\/google\.firestore\.v1\.Firestore\/(Listen|Write)\/channel$/.exec(url.pathname)?.[1];
      if (stream === 'Listen') await channels.handle(request, response, url.searchParams, streams.Listen);
      else if (stream === 'Write') await channels.handle(request, response, url.searchParams, streams.Write);
      // False means that the path belongs to neither stream and the response is untouched.
      return !!stream;
    },
    checkStreams: () => channels.checkLogins(),
    close: () => channels.stop(),

    get(path) {
      const document = database.find(root + path);
      return document && fromFields(document.fields);
    },
    list: (collection) =>
      database.inCollection(root + collection).map(({ name, fields }) => ({
        id: relative(name).split('/').at(-1)!,
        data: fromFields(fields),
      })),
    set: (path, data) => void database.commit([{ update: { name: root + path, fields: toFields(data) } }]),
    update(path, changes) {
      // writeField changes the object it is given, so it gets a copy, and what find returned stays
      // as it was until the commit. A missing document starts without fields.
      const fields = structuredClone(database.find(root + path)?.fields ?? {});
      for (const [fieldPath, value] of Object.entries(changes)) {
        // `undefined` goes past toValue, which would make a stored null of it. Every dot splits,
        // so the key `a.b` means field `b` within `a`.
        writeField(fields, fieldPath.split('.'), value === undefined ? undefined : toValue(value));
      }
      database.commit([{ update: { name: root + path, fields } }]);
    },
    delete: (path) => void database.commit([{ delete: root + path }]),
    // The database reports full names, while listeners get them without the root, as the other
    // methods here take them.
    onChange: (listener) => database.onChange((changed) => listener([...changed].map(relative))),
  };
}
