import type { IncomingMessage } from 'node:http';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { type Context, Hono } from 'hono';
import { TrieRouter } from 'hono/router/trie-router';
import { z } from 'zod';
import type { BackEnd, Person } from './backEnd';
import { Refusal, readBody } from './http';
import type { Requests } from './requests';

/** Deeper ones overflow the stack of whatever walks them later, such as the saving of the state. */
const MAX_JSON_DEPTH = 100;

export interface Caller {
  person: Person;
  /** The sign-in at the login server that the token goes back to. */
  signIn: string;
}

interface Input<Body, Query> {
  /** Of a JSON body or a form. */
  body?: z.ZodType<Body>;
  /** Values are texts, and lists where a name is repeated. */
  query?: z.ZodType<Query>;
  maxBytes?: number;
}

type ParamNames<Address> = Address extends `${string}/:${infer Name}/${infer Rest}`
  ? Name | ParamNames<`/${Rest}`>
  : Address extends `${string}/:${infer Name}`
    ? Name extends `${infer Bare}{${string}`
      ? Bare
      : Name
    : never;

interface Call<Address, Body, Query> {
  params: Record<ParamNames<Address>, string>;
  query: Query;
  body: Body;
  bytes: Buffer;
  request: IncomingMessage;
}

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
/** What it returns is answered as JSON; nothing gives 204, and a `Response` goes out as it is. */
type Answer<Given> = (call: Given) => unknown;

export interface Route extends Input<unknown, unknown> {
  address: string;
  needsLogin: boolean;
  answer: Answer<object>;
}

interface DefineRoute<Known> {
  <Address extends `${Method} /${string}`>(
    address: Address,
    answer: Answer<Known & Call<Address, undefined, undefined>>,
  ): Route;
  <Address extends `${Method} /${string}`, Body = undefined, Query = undefined>(
    address: Address,
    input: Input<Body, Query>,
    answer: Answer<Known & Call<Address, Body, Query>>,
  ): Route;
}

const define = <Known>(needsLogin: boolean) =>
  ((address: string, ...rest: [Route['answer']] | [object, Route['answer']]): Route =>
    rest.length === 1
      ? { address, needsLogin, answer: rest[0] }
      : { address, needsLogin, ...rest[0], answer: rest[1] }) as DefineRoute<Known>;

/** `route('PUT /api/v3/things/:id', { body: schema }, ({ person, params, body }) => …)` */
export const route = define<Caller>(true);
/** The same for what anybody may ask, without a login. */
export const openRoute = define<unknown>(false);

/** An id that becomes one name of a document's path. */
export const zId = z.string().regex(/^[^/]+$/, 'Not an id');

export const sendFile = (type: string, content: string | Uint8Array, headers: Record<string, string> = {}) =>
  new Response(content as string | Uint8Array<ArrayBuffer>, {
    headers: { 'content-type': type, ...headers },
  });

/** The value as the schema reads it, or 400 with the reason. */
function parse<T>(schema: z.ZodType<T>, value: unknown): T {
  const result = schema.safeParse(value);
  if (!result.success) throw new Refusal(400, { message: z.prettifyError(result.error) });
  return result.data;
}

const isTooDeep = (value: unknown, levelsLeft = MAX_JSON_DEPTH): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levelsLeft === 0 || Object.values(value).some((inner) => isTooDeep(inner, levelsLeft - 1)));

export function parseJson<T>(schema: z.ZodType<T>, text: string): T {
  let value: unknown;
  try {
    value = JSON.parse(text || '{}');
  } catch {
    throw new Refusal(400, { message: 'Not valid JSON' });
  }
  if (isTooDeep(value)) throw new Refusal(400, { message: 'Nested too deeply' });
  return parse(schema, value);
}

function parseFields<T>(schema: z.ZodType<T>, text: string): T {
  const fields = new Map<string, string[]>();
  for (const [name, value] of new URLSearchParams(text)) {
    if (!fields.get(name)?.push(value)) fields.set(name, [value]);
  }
  const entries = [...fields].map(([name, values]) => [name, values.length > 1 ? values : values[0]]);
  return parse(schema, Object.fromEntries(entries));
}

/** Parameters end up in paths of documents, so only a `:name{.+}` may hold a slash. */
function checkParams(address: string, params: Record<string, string>, caller?: Caller) {
  for (const [name, value] of Object.entries(params)) {
    if (!address.includes(`:${name}{`)) parse(zId, value);
  }
  if (params.accountId && params.accountId !== caller?.person.accountId) {
    throw new Refusal(403, { message: 'Not your account' });
  }
}

interface Options {
  requests: Requests;
  identify(request: IncomingMessage, address: string): Promise<Caller | undefined>;
}

/** Every REST request takes the same way: login, size limit, the tests' steering, schemas, its route. */
export function createRouter(routes: Route[], { requests, identify }: Options): BackEnd {
  async function run(route: Route, context: Context<{ Bindings: HttpBindings }>): Promise<Response> {
    const request = context.env.incoming;
    const caller = route.needsLogin ? await identify(request, route.address) : undefined;
    if (route.needsLogin && !caller) throw new Refusal(401, { message: 'Unauthorized' });
    const bytes = await readBody(request, route.maxBytes);
    await requests.admit(context.req.method, request.url!, bytes);
    const params = context.req.param();
    checkParams(route.address, params, caller);
    const isForm = request.headers['content-type']?.startsWith('application/x-www-form-urlencoded');
    const body = route.body && (isForm ? parseFields : parseJson)(route.body, bytes.toString());
    const query = route.query && parseFields(route.query, new URL(context.req.url).search);
    const answer = await route.answer({ ...caller, params, query, body, bytes, request });
    if (answer === undefined) return new Response(null, { status: 204 });
    return answer instanceof Response ? answer : Response.json(answer);
  }

  // The default router would read the colon in `accounts:lookup` as the start of a parameter.
  const app = new Hono<{ Bindings: HttpBindings }>({ router: new TrieRouter() });
  const addresses = new Set<string>();
  for (const route of routes) {
    const shape = route.address.replace(/\/:\w+/g, '/:');
    if (addresses.has(shape)) throw new Error(`Two routes answer ${route.address}`);
    addresses.add(shape);
    const [method, path] = route.address.split(' ');
    app.on(method!, path!, (context) => run(route, context));
  }
  app.onError((error, { req }) => {
    const { body, status } = Refusal.from(error, `${req.method} ${req.path}`);
    return Response.json(body, { status });
  });
  const listener = getRequestListener(app.fetch, { overrideGlobalObjects: false });

  return {
    async handle(request, response, { pathname }) {
      const [matching] = app.router.match(request.method!, pathname);
      if (matching.length > 0) await listener(request, response);
      return matching.length > 0;
    },
  };
}
