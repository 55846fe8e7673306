/*
 * Answers structured queries over documents held in memory. `runQuery` filters, sorts, cuts at the
 * cursors and then applies offset and limit; `aggregate` reduces such a result to counts, sums and
 * averages. Both reach fields through `fieldOf`, which also makes a document's name readable as a
 * field. The non-null assertions rest on checks made when the query was parsed.
 */
import { RpcError } from './rpcError';
import {
  comparePaths,
  compareValues,
  type Fields,
  isNumber,
  isSame,
  isSameKind,
  parseFieldPath,
  readField,
  toNumber,
  type Value,
} from './values';

export interface StoredDocument {
  name: string;
  fields: Fields;
  createTime: string;
  updateTime: string;
}

interface FieldReference {
  fieldPath: string;
}
export interface Filter {
  compositeFilter?: { op: 'AND' | 'OR'; filters: Filter[] };
  fieldFilter?: { op: string; field: FieldReference; value: Value };
  unaryFilter?: { op: string; field: FieldReference };
}
/**
 * `before` puts the cursor ahead of documents equal to its values: startAt then includes them and
 * endAt leaves them out. Without it, the reverse holds.
 */
interface Cursor {
  values: Value[];
  before?: boolean;
}
export interface StructuredQuery {
  from: [{ collectionId: string; allDescendants?: boolean }];
  where?: Filter;
  orderBy?: { field: FieldReference; direction?: 'ASCENDING' | 'DESCENDING' }[];
  startAt?: Cursor;
  endAt?: Cursor;
  offset?: number;
  limit?: number;
}
export interface Aggregation {
  alias: string;
  count?: object;
  sum?: { field: FieldReference };
  avg?: { field: FieldReference };
}

const fieldOf = (document: StoredDocument, path: string): Value | undefined =>
  path === '__name__' ? { referenceValue: document.name } : readField(document.fields, parseFieldPath(path));

function passes(op: string, value: Value | undefined, wanted: Value): boolean {
  // A missing field passes no operator, not even NOT_EQUAL or IS_NOT_NAN.
  if (!value) return false;
  const items = value.arrayValue?.values ?? [];
  const choices = wanted.arrayValue?.values ?? [];
  // Values of different kinds never pass an inequality, though compareValues can order them for
  // sorting: the string '5' is neither below nor above the number 6 here.
  const isOrdered = (accepts: (order: number) => boolean) =>
    isSameKind(value, wanted) && accepts(compareValues(value, wanted));
  const isNaNumber = isNumber(value) && Number.isNaN(toNumber(value));
  switch (op) {
    case 'EQUAL':
      return isSame(value, wanted);
    case 'NOT_EQUAL':
      // A stored null fails this and NOT_IN whatever is wanted, so these aren't the plain
      // opposites of EQUAL and IN.
      return !('nullValue' in value) && !isSame(value, wanted);
    case 'LESS_THAN':
      return isOrdered((order) => order < 0);
    case 'LESS_THAN_OR_EQUAL':
      return isOrdered((order) => order <= 0);
    case 'GREATER_THAN':
      return isOrdered((order) => order > 0);
    case 'GREATER_THAN_OR_EQUAL':
      return isOrdered((order) => order >= 0);
    case 'ARRAY_CONTAINS':
      return items.some((item) => isSame(item, wanted));
    case 'ARRAY_CONTAINS_ANY':
      return items.some((item) => choices.some((choice) => isSame(item, choice)));
    case 'IN':
      return choices.some((choice) => isSame(value, choice));
    case 'NOT_IN':
      return !('nullValue' in value) && !choices.some((choice) => isSame(value, choice));
    case 'IS_NULL':
      return 'nullValue' in value;
    case 'IS_NOT_NULL':
      return !('nullValue' in value);
    case 'IS_NAN':
      return isNaNumber;
    case 'IS_NOT_NAN':
      return !isNaNumber;
    default:
      throw new RpcError('UNIMPLEMENTED', `Filter ${op}`);
  }
}

function matches(document: StoredDocument, filter: Filter): boolean {
  if (filter.compositeFilter) {
    const { op, filters } = filter.compositeFilter;
    const test = (each: Filter) => matches(document, each);
    // With no filters, AND lets every document pass and OR none.
    return op === 'OR' ? filters.some(test) : filters.every(test);
  }
  const { op, field } = (filter.fieldFilter ?? filter.unaryFilter)!;
  // Unary filters carry no value; the null only fills the parameter, and their cases don't look at
  // it.
  return passes(op, fieldOf(document, field.fieldPath), filter.fieldFilter?.value ?? { nullValue: null });
}

/** The only documents that a query can find, when its filter names them. */
export function listAskedNames({ where }: StructuredQuery): string[] | undefined {
  // Undefined means that the filter doesn't narrow the names, as when the IN sits inside a
  // composite filter. An empty list means that nothing can match.
  const { op, field, value } = where?.fieldFilter ?? {};
  if (op !== 'IN' || field?.fieldPath !== '__name__') return undefined;
  return (value?.arrayValue?.values ?? []).map(({ referenceValue = '' }) => referenceValue);
}

/** `documents` are those of the queried collection, or of the collection group. */
export function runQuery(documents: Iterable<StoredDocument>, query: StructuredQuery): StoredDocument[] {
  const { where, startAt, endAt, orderBy = [], offset = 0, limit } = query;
  // Negative if the document comes before `values` in the query's order. Fewer values than order
  // fields compare just the leading ones. Ordered by `n` descending, a document with 7 against the
  // value 5 gives a negative result, so it comes first.
  const positionOf = (document: StoredDocument, values: Value[]) => {
    for (const [i, value] of values.entries()) {
      const { field, direction } = orderBy[i]!;
      const result = compareValues(fieldOf(document, field.fieldPath)!, value);
      if (result) return direction === 'DESCENDING' ? -result : result;
    }
    return 0;
  };
  const keysOf = (document: StoredDocument) =>
    orderBy.map(({ field }) => fieldOf(document, field.fieldPath)!);
  // Documents that lack an order field drop out before the sort, which would otherwise compare
  // undefined. Equal keys fall back to the name, so the order is fixed before cursors and offset
  // cut it. Offset 2 and limit 3 take positions 2 to 4; a limit of 0 gives nothing, hence the test
  // for undefined.
  return [...documents]
    .filter((document) => !where || matches(document, where))
    .filter((document) => keysOf(document).every(Boolean))
    .sort((a, b) => positionOf(a, keysOf(b)) || comparePaths(a.name, b.name))
    .filter((document) => !startAt || positionOf(document, startAt.values) >= (startAt.before ? 0 : 1))
    .filter((document) => !endAt || positionOf(document, endAt.values) <= (endAt.before ? -1 : 0))
    .slice(offset, limit === undefined ? undefined : offset + limit);
}

export function aggregate(found: StoredDocument[], aggregations: Aggregation[]): Fields {
  return Object.fromEntries(
    aggregations.map(({ alias, count, sum, avg }): [string, Value] => {
      if (count) return [alias, { integerValue: String(found.length) }];
      const { fieldPath } = (sum ?? avg)!.field;
      // Missing and non-numeric values are skipped, and the average doesn't count them: 1, 'x' and
      // 2 give the sum 3 and the average 1.5.
      const numbers = found
        .map((document) => fieldOf(document, fieldPath))
        .filter(isNumber)
        .map(toNumber);
      const total = numbers.reduce((a, b) => a + b, 0);
      if (sum) {
        return [alias, Number.isInteger(total) ? { integerValue: String(total) } : { doubleValue: total }];
      }
      // Without numbers the average is null, while the sum above is the integer 0.
      return [alias, numbers.length ? { doubleValue: total / numbers.length } : { nullValue: null }];
    }),
  );
}
