/*
 * Computes what a write makes of a stored document, without storing anything itself. The
 * precondition check throws when the old document doesn't fit. An update first settles the plain
 * fields, with or without a mask, and then runs the transforms on that result, returning the new
 * document along with one result per transform. The time is passed in, so the server timestamps
 * and the update time of one call agree.
 */
import type { StoredDocument } from './queries';
import { RpcError } from './rpcError';
import {
  type Fields,
  isNumber,
  isSame,
  parseFieldPath,
  readField,
  toNumber,
  type Value,
  writeField,
} from './values';

interface Transform {
  fieldPath: string;
  setToServerValue?: 'REQUEST_TIME';
  increment?: Value;
  appendMissingElements?: { values?: Value[] };
  removeAllFromArray?: { values?: Value[] };
}

export interface Write {
  update?: { name: string; fields?: Fields };
  delete?: string;
  verify?: string;
  updateMask?: { fieldPaths?: string[] };
  updateTransforms?: Transform[];
  currentDocument?: { exists?: boolean; updateTime?: string };
}

export const nameOf = (write: Write): string => (write.update?.name ?? write.delete ?? write.verify)!;

/**
 * Gives the new value of one field. For the array changes, a missing field or one that is no array
 * counts as an empty list.
 */
function transform(old: Value | undefined, change: Transform, time: string): Value {
  if (change.setToServerValue) return { timestampValue: time };
  const items = old?.arrayValue?.values ?? [];
  if (change.appendMissingElements) {
    const values = [...items];
    for (const item of change.appendMissingElements.values ?? []) {
      // Checks the growing list, so repeats within the request are also added once: [1] with 2 and
      // 2 appended becomes [1, 2]. Since isSame compares by number, 1.0 isn't added beside 1.
      if (!values.some((other) => isSame(other, item))) values.push(item);
    }
    return { arrayValue: { values } };
  }
  if (change.removeAllFromArray) {
    const removed = change.removeAllFromArray.values ?? [];
    return { arrayValue: { values: items.filter((item) => !removed.some((other) => isSame(other, item))) } };
  }
  if (!change.increment) throw new RpcError('UNIMPLEMENTED', `Transform of ${change.fieldPath}`);
  // A missing field or one that holds no number takes the increment itself as its new value.
  if (!isNumber(old)) return change.increment;
  const sum = toNumber(old) + toNumber(change.increment);
  // Only two integers give an integer: 2 + 1 is stored as "3", while 2 + 0.5 becomes the double
  // 2.5.
  const isWhole = 'integerValue' in old && 'integerValue' in change.increment;
  return isWhole ? { integerValue: String(sum) } : { doubleValue: sum };
}

export function checkPrecondition({ currentDocument = {}, ...write }: Write, old?: StoredDocument) {
  const { exists, updateTime } = currentDocument;
  const name = nameOf(write);
  if (exists === true && !old) throw new RpcError('NOT_FOUND', `No document to update: ${name}`);
  if (exists === false && old) throw new RpcError('ALREADY_EXISTS', `Document already exists: ${name}`);
  // A missing document has no update time, so it fails this check too.
  if (updateTime && updateTime !== old?.updateTime) {
    throw new RpcError('FAILED_PRECONDITION', `Document changed: ${name}`);
  }
}

/** The document after an `update`, and what the client wants to know about its transforms. */
export function applyUpdate(write: Write, old: StoredDocument | undefined, time: string) {
  const { name, fields: given = {} } = write.update!;
  // The copy keeps the stored document unchanged while masked fields are written. Without a mask
  // the given fields replace all the old ones.
  const fields = write.updateMask ? structuredClone(old?.fields ?? {}) : given;
  for (const fieldPath of write.updateMask?.fieldPaths ?? []) {
    const path = parseFieldPath(fieldPath);
    // A path in the mask without a given value reads as undefined, which removes the field.
    writeField(fields, path, readField(given, path));
  }
  // Each transform reads what the ones before it wrote, so their order matters.
  const transformResults = (write.updateTransforms ?? []).map((change): Value => {
    const path = parseFieldPath(change.fieldPath);
    const value = transform(readField(fields, path), change, time);
    writeField(fields, path, value);
    return change.appendMissingElements || change.removeAllFromArray ? { nullValue: null } : value;
  });
  const document: StoredDocument = { name, fields, createTime: old?.createTime ?? time, updateTime: time };
  return { document, transformResults };
}
