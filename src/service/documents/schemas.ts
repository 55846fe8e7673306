/*
 * Checks and normalises what clients send before the database or the query code sees it. Small
 * schemas for names, field paths and values build up to writes, queries and targets, and those to
 * the requests of the REST route and both streams. Later code relies on the limits set here, such
 * as cursors no longer than the order and target lists that aren't empty. Stream messages pass
 * through `readMessage`, which turns a mismatch into an RpcError.
 */
import { z } from 'zod';
import type { Filter, StructuredQuery } from './queries';
import { RpcError } from './rpcError';
import { parseFieldPath, type Value } from './values';
import type { Write } from './writes';

/** An object that sets exactly one of these fields. */
const oneOf = <Shape extends z.ZodRawShape>(shape: Shape) =>
  z
    .strictObject(shape)
    .partial()
    .refine((given) => Object.keys(given).length === 1, `Expected one of ${Object.keys(shape).join(', ')}`);

/**
 * A parent is the root or a document, so segments after `documents` come in pairs. A name needs at
 * least one pair: `documents` alone is just a parent, and `documents/users` is neither.
 */
const zParent = z.string().regex(/^projects\/[^/]+\/databases\/[^/]+\/documents(\/[^/]+\/[^/]+)*$/);
const zName = z.string().regex(/^projects\/[^/]+\/databases\/[^/]+\/documents(\/[^/]+\/[^/]+)+$/);
const zCount = z.int().min(0);
/** As the real database has it; taking a longer one apart could keep the service busy for minutes. */
const MAX_FIELD_PATH = 1500;
const zFieldPath = z.string().refine((path) => {
  // Must come before parseFieldPath, whose work the limit bounds.
  if (path.length > MAX_FIELD_PATH) return false;
  const names = parseFieldPath(path);
  // `__proto__` is refused because assigning to that key of a plain object sets its prototype
  // instead of a field.
  return names.length > 0 && names.length <= 20 && !names.includes('__proto__');
}, 'Not a field path');
const zField = z.object({ fieldPath: zFieldPath });

/**
 * Lazy because arrays and maps hold values again, through schemas declared further down. Both
 * spellings of null come out as null with the key kept, which the `'nullValue' in value` tests
 * need. Integers are strings, since a JavaScript number can't hold all of 64 bits exactly.
 */
const zValue: z.ZodType<Value> = z.lazy(() =>
  oneOf({
    nullValue: z.literal([null, 'NULL_VALUE']).transform(() => null),
    booleanValue: z.boolean(),
    integerValue: z.string().regex(/^-?\d{1,19}$/),
    doubleValue: z.number().or(z.enum(['NaN', 'Infinity', '-Infinity', '-0'])),
    timestampValue: z.iso.datetime(),
    stringValue: z.string(),
    bytesValue: z.base64(),
    referenceValue: zName,
    geoPointValue: z.object({ latitude: z.number(), longitude: z.number() }),
    arrayValue: zValues,
    mapValue: z.object({ fields: zFields.optional() }),
  }),
);
const zValues = z.object({ values: z.array(zValue).optional() });
const zFields = z.record(z.string(), zValue);
/** Each is compared with all that the list has. */
const zElements = z.object({ values: z.array(zValue).max(1000).optional() });

/**
 * Exactly one of update, delete and verify has to be there; the mask, transforms and precondition
 * may come with it. Unknown keys are dropped here, whereas `oneOf` refuses them.
 */
const zWrite: z.ZodType<Write> = z
  .object({
    update: z.object({ name: zName, fields: zFields.optional() }),
    delete: zName,
    verify: zName,
    updateMask: z.object({ fieldPaths: z.array(zFieldPath).optional() }),
    updateTransforms: z.array(
      zField.extend({
        setToServerValue: z.literal('REQUEST_TIME').optional(),
        increment: zValue.optional(),
        appendMissingElements: zElements.optional(),
        removeAllFromArray: zElements.optional(),
      }),
    ),
    currentDocument: z.object({ exists: z.boolean(), updateTime: z.string() }).partial(),
  })
  .partial()
  .refine(
    (write) => [write.update, write.delete, write.verify].filter(Boolean).length === 1,
    'Expected one of update, delete, verify',
  );

/**
 * Each of these needs a case in `passes` in queries.ts; without one, the filter gets through here
 * and ends as UNIMPLEMENTED there.
 */
const COMPARISONS = [
  'EQUAL',
  'NOT_EQUAL',
  'LESS_THAN',
  'LESS_THAN_OR_EQUAL',
  'GREATER_THAN',
  'GREATER_THAN_OR_EQUAL',
  'ARRAY_CONTAINS',
  'ARRAY_CONTAINS_ANY',
  'IN',
  'NOT_IN',
] as const;
const zFilter: z.ZodType<Filter> = z.lazy(() =>
  oneOf({
    compositeFilter: z.object({ op: z.enum(['AND', 'OR']), filters: z.array(zFilter) }),
    fieldFilter: z.object({ op: z.enum(COMPARISONS), field: zField, value: zValue }),
    unaryFilter: z.object({ op: z.enum(['IS_NULL', 'IS_NOT_NULL', 'IS_NAN', 'IS_NOT_NAN']), field: zField }),
  }),
);
const zCursor = z.object({ values: z.array(zValue), before: z.boolean().optional() }).optional();

/**
 * In characters of the parsed query written as JSON, so unknown keys and spacing in the request
 * don't count.
 */
const MAX_QUERY_LENGTH = 20_000;
/**
 * `orderBy` defaults to an empty list, so the cursor check can read its length; without an order,
 * a cursor may hold no values. That check is what lets `runQuery` look up an order field for each
 * cursor value.
 */
const zQuery: z.ZodType<StructuredQuery> = z
  .object({
    from: z.tuple([
      z.object({ collectionId: z.string().regex(/^[^/]+$/), allDescendants: z.boolean().optional() }),
    ]),
    where: zFilter.optional(),
    orderBy: z
      .array(z.object({ field: zField, direction: z.enum(['ASCENDING', 'DESCENDING']).optional() }))
      .default([]),
    startAt: zCursor,
    endAt: zCursor,
    offset: zCount.optional(),
    limit: zCount.optional(),
  })
  // Every document is held against all of it.
  .refine((query) => JSON.stringify(query).length <= MAX_QUERY_LENGTH, 'The query is too long')
  .refine(
    ({ startAt, endAt, orderBy }) =>
      [startAt, endAt].every((cursor) => !cursor || cursor.values.length <= orderBy.length),
    'A cursor has more values than the order has fields',
  );

/**
 * `readTarget` tells the two apart by the `documents` key and takes the first name without
 * looking, hence the minimum of one.
 */
export const zTarget = z.union([
  z.object({ documents: z.object({ documents: z.array(zName).min(1) }) }),
  z.object({ query: z.object({ parent: zParent, structuredQuery: zQuery }) }),
]);

/** What a target asks for is read later, so that a bad one ends alone. */
export const zListenRequest = z.object({
  removeTarget: z.int().optional(),
  addTarget: z.looseObject({ targetId: z.int(), resumeToken: z.string().optional() }).optional(),
});

/**
 * Absent `writes` mark the handshake of a Write stream; an empty list is already a batch.
 */
export const zWriteRequest = z.object({ writes: z.array(zWrite).optional() });

/**
 * If more than one is given, `aggregate` takes count first, then sum.
 */
const zAggregation = z
  .object({
    alias: z.string(),
    count: z.object({}).optional(),
    sum: z.object({ field: zField }).optional(),
    avg: z.object({ field: zField }).optional(),
  })
  .refine(({ count, sum, avg }) => count ?? sum ?? avg, 'Expected one of count, sum, avg');

/**
 * One schema serves every method of the REST route, so all fields are optional.
 */
export const zRestRequest = zWriteRequest.extend({
  documents: z.array(zName).optional(),
  structuredAggregationQuery: z
    .object({ structuredQuery: zQuery, aggregations: z.array(zAggregation) })
    .optional(),
});
export type RestRequest = z.output<typeof zRestRequest>;

/**
 * Use the returned data, not the message: defaults, transforms and the dropping of unknown keys
 * show only there.
 */
export function readMessage<T>(schema: z.ZodType<T>, message: unknown): T {
  const result = schema.safeParse(message);
  if (!result.success) throw new RpcError('INVALID_ARGUMENT', z.prettifyError(result.error));
  return result.data;
}
