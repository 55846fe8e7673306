import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { BackEnd } from '../backEnd';
import { bearerOf, readBody, sendEmpty, sendJson } from '../http';

interface Metadata {
  contentType?: string;
  metadata?: Record<string, string>;
}
export interface StoredFile {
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

/** `multipart/related`: boundary, a JSON part, boundary, the bytes, boundary. */
function readMultipart(contentType: string, body: Buffer): { metadata: Metadata; bytes: Buffer } {
  const boundary = `--${/boundary=(.+)$/.exec(contentType)?.[1]}`;
  const second = body.indexOf(boundary, boundary.length);
  const json = body.subarray(body.indexOf('\r\n\r\n') + 4, second).toString();
  const start = body.indexOf('\r\n\r\n', second) + 4;
  return { metadata: JSON.parse(json), bytes: body.subarray(start, body.lastIndexOf(`\r\n${boundary}--`)) };
}

/** The cloud's files: stored by whoever is signed in, read with the token that their address carries. */
export function createStorage(isSignedIn: (token: string | undefined) => boolean): StorageBackEnd {
  const files = new Map<string, StoredFile>();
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

  /** Larger files come in pieces: `start` gives an address, `upload` and `finalize` go there. */
  function resume(command: string, url: URL, path: string, body: Buffer, response: ServerResponse) {
    if (command === 'start') {
      const id = randomUUID();
      uploads.set(id, { path, metadata: JSON.parse(body.toString()), chunks: [] });
      url.searchParams.set('upload_id', id);
      response.setHeader('x-goog-upload-status', 'active');
      response.setHeader('x-goog-upload-url', url.href);
      return sendEmpty(response, 200);
    }
    const id = url.searchParams.get('upload_id') ?? '';
    const upload = uploads.get(id);
    if (!upload) return sendJson(response, { error: { code: 404, message: 'Not Found.' } }, 404);
    if (command.includes('upload')) upload.chunks.push(body);
    const bytes = Buffer.concat(upload.chunks);
    response.setHeader('x-goog-upload-size-received', bytes.length);
    response.setHeader('x-goog-upload-status', command.includes('finalize') ? 'final' : 'active');
    if (!command.includes('finalize')) return sendEmpty(response, 200);
    uploads.delete(id);
    return sendJson(response, put(upload.path, bytes, upload.metadata).metadata);
  }

  async function store(request: IncomingMessage, response: ServerResponse, url: URL, path: string) {
    const body = await readBody(request);
    const command = request.headers['x-goog-upload-command'];
    if (typeof command === 'string') return resume(command, url, path, body, response);
    const { metadata, bytes } = readMultipart(request.headers['content-type'] ?? '', body);
    return sendJson(response, put(path, bytes, metadata).metadata);
  }

  return {
    files,
    put,
    async handle(request, response, url) {
      const [, bucket, encodedName] = /^\/v0\/b\/([^/]+)\/o(?:\/(.+))?$/.exec(url.pathname) ?? [];
      if (!bucket) return false;
      const path = `${bucket}/${encodedName ? decodeURIComponent(encodedName) : url.searchParams.get('name')}`;
      const file = files.get(path);
      const hasToken = !!file && url.searchParams.get('token') === file.metadata.downloadTokens;
      if (!hasToken && !isSignedIn(bearerOf(request))) {
        return sendJson(response, { error: { code: 401, message: 'Permission denied.' } }, 401);
      }
      if (request.method === 'POST') return store(request, response, url, path);
      if (!file) return sendJson(response, { error: { code: 404, message: 'Not Found.' } }, 404);
      if (request.method === 'DELETE') {
        files.delete(path);
        return sendEmpty(response);
      }
      if (url.searchParams.get('alt') !== 'media') return sendJson(response, file.metadata);
      response.writeHead(200, { 'content-type': file.metadata.contentType ?? DEFAULT_TYPE }).end(file.bytes);
      return true;
    },
  };
}
