import type { IncomingMessage, ServerResponse } from 'node:http';
import type { BackEnd, Documents } from '../backEnd';
import { readJson, sendJson } from '../http';
import { Database, ROOT } from './database';
import { openListen } from './liveQueries';
import { fromFields, toFields, toValue } from './plain';
import type { StoredDocument } from './queries';
import { RpcError } from './rpcError';
import type { Rules } from './rules';
import { openWrite } from './streamingWrites';
import { writeField } from './values';
import { type ReadUid, WebChannels } from './webChannel';

export interface DocumentBackEnd extends BackEnd, Documents {
  handle(request: IncomingMessage, response: ServerResponse, url: URL): Promise<boolean>;
  /** Calls back with the paths of the collections in which something has changed. */
  onChange(listener: (collections: string[]) => void): () => void;
  /** Everything there is, for a file. */
  dump(): StoredDocument[];
  restore(documents: StoredDocument[]): void;
}

export function createDocuments(projectId: string, rules: Rules, readUid: ReadUid): DocumentBackEnd {
  const database = new Database(rules);
  const channels = new WebChannels(readUid);
  const streams = { Listen: openListen(database), Write: openWrite(database) };
  const root = `projects/${projectId}/databases/(default)/documents/`;
  const relative = (name: string) => name.replace(ROOT, '');

  async function handleRest(request: IncomingMessage, response: ServerResponse, path: string) {
    const [, parent, method] = /^(projects\/[^/]+\/databases\/.+):(\w+)$/.exec(path) ?? [];
    if (!parent || !method) return false;
    try {
      const uid = readUid(request.headers.authorization);
      return sendJson(response, database.rest(method, parent, await readJson(request), uid));
    } catch (error) {
      if (!(error instanceof RpcError)) throw error;
      return sendJson(response, { error }, 400);
    }
  }

  return {
    async handle(request, response, url) {
      const stream = /^\/google\.firestore\.v1\.Firestore\/(Listen|Write)\/channel$/.exec(url.pathname)?.[1];
      if (stream === 'Listen') await channels.handle(request, response, url.searchParams, streams.Listen);
      else if (stream === 'Write') await channels.handle(request, response, url.searchParams, streams.Write);
      else if (!url.pathname.startsWith('/v1/projects/')) return false;
      else return handleRest(request, response, decodeURIComponent(url.pathname.slice('/v1/'.length)));
      return true;
    },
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
      const fields = structuredClone(database.find(root + path)?.fields ?? {});
      for (const [fieldPath, value] of Object.entries(changes)) {
        writeField(fields, fieldPath.split('.'), value === undefined ? undefined : toValue(value));
      }
      database.commit([{ update: { name: root + path, fields } }]);
    },
    delete: (path) => void database.commit([{ delete: root + path }]),
    onChange: (listener) => database.onChange((changed) => listener([...changed].map(relative))),
    dump: () => [...database.all()],
    restore: (documents) =>
      void database.commit(documents.map(({ name, fields }) => ({ update: { name, fields } }))),
  };
}
