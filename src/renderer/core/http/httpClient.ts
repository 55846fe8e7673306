/*
 * Builds clients whose five methods all go through one `send`, which assembles the headers, asks,
 * renews a refused token at most once, and turns the final answer into `{ data }` or an
 * `HttpError`. The clock reading is taken before the status is judged, so failed answers feed the
 * shared clock gap too. Network failures and aborts reject with the error of `fetch`, not with an
 * `HttpError`.
 */
import { apiLogger } from '../logging';
import { HttpError } from './httpError';
import { addClientHeaders, addTraceContext } from './requestHeaders';
import { readServiceTime } from './serviceClock';

type RequestOptions = {
  headers?: HeadersInit;
  /** Exactly these statuses succeed, in place of 200 to 299. */
  okStatuses?: number[];
  responseType?: 'arraybuffer';
  signal?: AbortSignal;
  /** Lets the request outlive the page. */
  keepalive?: boolean;
};

type Answer<Data> = Promise<{ data: Data }>;
/** The caller names the answer's type, or parses it. */
type Ask = <Data = unknown>(path: string, options?: RequestOptions) => Answer<Data>;
type Send = <Data = unknown>(path: string, body?: unknown, options?: RequestOptions) => Answer<Data>;

export type HttpClient = { get: Ask; delete: Ask; post: Send; put: Send; patch: Send };

type ClientOptions = {
  baseURL: string;
  token?: string;
  headers?: HeadersInit;
  /** Gives a new token for one that was refused. The request is then sent once more. */
  renewToken?: (refusedToken: string) => Promise<string>;
};

export function createHttpClient({ baseURL, token, headers, renewToken }: ClientOptions): HttpClient {
  const send = async <Data>(method: string, path: string, body: unknown, options: RequestOptions = {}) => {
    const all = addTraceContext(addClientHeaders(new Headers(headers)));
    if (token) all.set('Authorization', `Bearer ${token}`);
    for (const [name, value] of new Headers(options.headers)) all.set(name, value);
    // These bodies go to `fetch` untouched, so that the browser can name their type: a form's
    // `Content-Type` needs a boundary that only the browser knows. Other values become JSON, even
    // `null`, which is sent as the text `null`.
    const isRaw =
      typeof body === 'string' || [Blob, FormData, URLSearchParams].some((type) => body instanceof type);
    if (body !== undefined && !isRaw && !all.has('Content-Type')) all.set('Content-Type', 'application/json');
    // Reads `all` only when called, so a second call carries the renewed token.
    const ask = () =>
      fetch(joinAddress(baseURL, path), {
        method,
        headers: all,
        signal: options.signal,
        keepalive: options.keepalive,
        body: body === undefined || isRaw ? (body as BodyInit | undefined) : JSON.stringify(body),
      });
    // Kept for a second attempt too: an earlier start only widens the range in which the service's
    // clock may lie.
    const askedAtMs = Date.now();
    let response = await ask();
    if (response.status === 401 && token && renewToken) {
      // A failed renewal gives `undefined`, so the first 401 stands and is thrown below.
      const renewed = await renewToken(token).catch((error) => {
        apiLogger.warn('Could not renew a refused token', error);
      });
      if (renewed) {
        all.set('Authorization', `Bearer ${renewed}`);
        response = await ask();
      }
    }
    readServiceTime(response, askedAtMs);
    const isOk = options.okStatuses ? options.okStatuses.includes(response.status) : response.ok;
    if (!isOk) throw new HttpError(response.status, await readBody(response));
    const data =
      options.responseType === 'arraybuffer' ? await response.arrayBuffer() : await readBody(response);
    return { data: data as Data };
  };
  return {
    get: (path, options) => send('GET', path, undefined, options),
    delete: (path, options) => send('DELETE', path, undefined, options),
    post: (path, body, options) => send('POST', path, body, options),
    put: (path, body, options) => send('PUT', path, body, options),
    patch: (path, body, options) => send('PATCH', path, body, options),
  };
}

const joinAddress = (baseURL: string, path: string) =>
  /^https?:/.test(path) ? path : `${baseURL.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;

/**
 * Reads text first, because a body can be read only once: after a failed `response.json()` nothing
 * would be left to return. An empty body gives `undefined`.
 */
async function readBody(response: Response): Promise<unknown> {
  const text = await response.text();
  if (!text) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
