import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { z } from 'zod';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { bearerOf, Refusal } from '../http';
import { openRoute, parseJson, route, sendFile } from '../router';

const zMetadata = z.object({
  contentType: z
    .string()
    .regex(/^[ -~]*$/)
    .optional(),
  metadata: z.record(z.string(), z.string()).optional(),
});
type Metadata = z.output<typeof zMetadata>;

interface StoredFile {
  bytes: Buffer;
  metadata: Metadata & { bucket: string; name: string; size: string; downloadTokens: string };
}
interface Upload {
  path: string;
  metadata: Metadata;
  chunks: Buffer[];
}

export interface StorageBackEnd extends BackEnd {
  /** By bucket and name: `bucket/folder/file`. */
  files: Map<string, StoredFile>;
  put(path: string, bytes: Buffer, metadata?: Metadata): StoredFile;
}

const DEFAULT_TYPE = 'application/octet-stream';
const MAX_FILE_BYTES = 32 * 2 ** 20;
const UPLOAD_LIFETIME_MS = 10 * 60_000;
/** Files are served from the app's origin: an uploaded page must not run there. */
const SANDBOX = { 'content-security-policy': 'sandbox', 'x-content-type-options': 'nosniff' };

const refuse = (code: number, message: string) => new Refusal(code, { error: { code, message } });

/** `multipart/related`: boundary, a JSON part, boundary, the bytes, boundary. */
function readMultipart(contentType: string, body: Buffer): { metadata: Metadata; bytes: Buffer } {
  const boundary = `--${/boundary=(.+)$/.exec(contentType)?.[1]}`;
  const second = body.indexOf(boundary, boundary.length);
  if (second < 0) throw refuse(400, 'Not a multipart body.');
  const json = body.subarray(body.indexOf('\r\n\r\n') + 4, second).toString();
  const start = body.indexOf('\r\n\r\n', second) + 4;
  return {
    metadata: parseJson(zMetadata, json),
    bytes: body.subarray(start, body.lastIndexOf(`\r\n${boundary}--`)),
  };
}

/** The cloud's files. The path says whose they are; the token that an address carries lets anybody read that one. */
export function createStorage(
  { documents, keep, later, url }: ServiceContext,
  personOf: (token: string | undefined) => Person | undefined,
): StorageBackEnd {
  const files = keep('files', new Map<string, StoredFile>());
  const uploads = new Map<string, Upload>();

  function put(path: string, bytes: Buffer, metadata: Metadata = {}): StoredFile {
    const [bucket, ...name] = path.split('/');
    const now = new Date().toISOString();
    const given = {
      ...metadata,
      bucket: bucket!,
      name: name.join('/'),
      size: String(bytes.length),
      contentType: metadata.contentType ?? DEFAULT_TYPE,
      timeCreated: now,
      updated: now,
      generation: '1',
      metageneration: '1',
      downloadTokens: randomUUID(),
    };
    const file = { bytes, metadata: given };
    files.set(path, file);
    return file;
  }

  /** `<folder>/<uid>/…` and `user-logs/desktop/<uid>/…` are a user's; `transcripts/<assistant>/…` are only read. */
  function checkAccess(person: Person | undefined, access: 'read' | 'write', name: string) {
    if (!person) throw refuse(401, 'Permission denied.');
    const [folder, owner = ''] = name.replace(/^user-logs\/desktop\//, 'user-logs/').split('/');
    const assistantIds = [documents.get(`users/${person.uid}`)?.assistantIds ?? []].flat();
    const isAllowed =
      folder === 'transcripts' ? access === 'read' && assistantIds.includes(owner) : owner === person.uid;
    if (!isAllowed) throw refuse(403, 'Permission denied.');
  }

  /** Larger files come in pieces: `start` gives an address, `upload` and `finalize` go there. */
  function startUpload(request: IncomingMessage, path: string, metadata: Metadata) {
    const id = randomUUID();
    uploads.set(id, { path, metadata, chunks: [] });
    later(UPLOAD_LIFETIME_MS, () => uploads.delete(id));
    const address = new URL(request.url!, url);
    address.searchParams.set('upload_id', id);
    return new Response(null, {
      headers: { 'x-goog-upload-status': 'active', 'x-goog-upload-url': address.href },
    });
  }

  function continueUpload(command: string, id: string, path: string, chunk: Buffer) {
    const upload = uploads.get(id);
    if (upload?.path !== path) throw refuse(404, 'Not Found.');
    if (command.includes('upload')) upload.chunks.push(chunk);
    const size = upload.chunks.reduce((sum, { length }) => sum + length, 0);
    const isFinal = command.includes('finalize');
    if (isFinal || size > MAX_FILE_BYTES) uploads.delete(id);
    if (size > MAX_FILE_BYTES) throw refuse(413, 'The file is too large.');
    const headers = {
      'x-goog-upload-size-received': String(size),
      'x-goog-upload-status': isFinal ? 'final' : 'active',
    };
    if (!isFinal) return new Response(null, { headers });
    return Response.json(put(path, Buffer.concat(upload.chunks), upload.metadata).metadata, { headers });
  }

  const routes = [
    route(
      'POST /v0/b/:bucket/o',
      { query: z.object({ name: z.string(), upload_id: z.string().default('') }), maxBytes: MAX_FILE_BYTES },
      ({ person, params, query, bytes, request }) => {
        checkAccess(person, 'write', query.name);
        const path = `${params.bucket}/${query.name}`;
        const command = request.headers['x-goog-upload-command'];
        if (command === 'start') return startUpload(request, path, parseJson(zMetadata, bytes.toString()));
        if (command) return continueUpload(String(command), query.upload_id, path, bytes);
        const parts = readMultipart(request.headers['content-type'] ?? '', bytes);
        return put(path, parts.bytes, parts.metadata).metadata;
      },
    ),
    openRoute(
      'GET /v0/b/:bucket/o/:name{.+}',
      { query: z.object({ token: z.string().optional(), alt: z.string().optional() }) },
      ({ params, query, request }) => {
        const file = files.get(`${params.bucket}/${params.name}`);
        const hasToken = !!file && query.token === file.metadata.downloadTokens;
        if (!hasToken) checkAccess(personOf(bearerOf(request)), 'read', params.name);
        if (!file) throw refuse(404, 'Not Found.');
        if (query.alt !== 'media') return file.metadata;
        return sendFile(file.metadata.contentType || DEFAULT_TYPE, file.bytes, SANDBOX);
      },
    ),
    route('DELETE /v0/b/:bucket/o/:name{.+}', ({ person, params }) => {
      checkAccess(person, 'write', params.name);
      if (!files.delete(`${params.bucket}/${params.name}`)) throw refuse(404, 'Not Found.');
    }),
  ];

  return { files, put, routes };
}
