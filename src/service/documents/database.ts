/*
 * Keeps documents in memory, grouped by the path of their collection, and answers reads, queries
 * and commits with the rights of the user who asks. A commit first stages its results, then checks
 * them, then stores them, and listeners hear of the changed collections later. commitAs, query and
 * rest apply the rules; find, inCollection and commit don't, so whoever calls these has to settle
 * access first.
 */
import { aggregate, listAskedNames, runQuery, type StoredDocument, type StructuredQuery } from './queries';
import { RpcError } from './rpcError';
import { mayChange, type Rules } from './rules';
import type { RestRequest } from './schemas';
import { applyUpdate, checkPrecondition, nameOf, type Write } from './writes';

/**
 * Cut off before the rules are asked, so that they see the path from the top collection on, such
 * as users and then the uid.
 */
export const ROOT = /^projects\/[^/]+\/databases\/[^/]+\/documents\//;
const collectionOf = (name: string) => name.slice(0, name.lastIndexOf('/'));

const refuse = () => new RpcError('PERMISSION_DENIED', 'Missing or insufficient permissions.');

export class Database {
  readonly #listeners = new Set<(changed: Set<string>) => void>();
  #changed = new Set<string>();
  #clock = 0;
  readonly #rules: Rules;
  /**
   * From the path of a collection to its documents by full name. The map comes from the caller and
   * is changed in place.
   */
  readonly #collections: Map<string, Map<string, StoredDocument>>;

  constructor(rules: Rules, collections: Map<string, Map<string, StoredDocument>>) {
    this.#rules = rules;
    this.#collections = collections;
  }

  /** Strictly rising, also over restarts; nine decimals as the client writes them, so that times compare as text. */
  now(): string {
    // Counts in microseconds. Two calls in the same millisecond can end in .123000000Z and
    // .123001000Z, since the second takes the last value plus 1.
    this.#clock = Math.max(Date.now() * 1000, this.#clock + 1);
    const microseconds = String(this.#clock % 1000).padStart(3, '0');
    return new Date(this.#clock / 1000).toISOString().replace('Z', `${microseconds}000Z`);
  }

  find(name: string): StoredDocument | undefined {
    return this.#collections.get(collectionOf(name))?.get(name);
  }

  inCollection(path: string): StoredDocument[] {
    return [...(this.#collections.get(path)?.values() ?? [])];
  }

  /** What the person may read of a query's result; a collection that isn't theirs is refused. */
  query(uid: string | undefined, parent: string, query: StructuredQuery): StoredDocument[] {
    const { collectionId, allDescendants } = query.from[0];
    if (!allDescendants) {
      const path = `${parent}/${collectionId}`;
      // Whoever asks for documents by their ids needs the right to those alone.
      for (const name of listAskedNames(query) ?? [path]) this.authorize(uid, 'read', name);
      return runQuery(this.inCollection(path), query);
    }
    // A query over all collections of one name drops the documents that the user may not read,
    // where a query of a single collection is refused as a whole.
    const group = [...this.#collections]
      .filter(([path]) => path.startsWith(`${parent}/`) && path.endsWith(`/${collectionId}`))
      .flatMap(([, documents]) => [...documents.values()])
      .filter(({ name }) => this.#isAllowed(uid, 'read', name));
    return runQuery(group, query);
  }

  #isAllowed(uid: string | undefined, access: 'read' | 'write', name: string) {
    return this.#rules(uid, access, name.replace(ROOT, '').split('/'));
  }

  authorize(uid: string | undefined, access: 'read' | 'write', name: string) {
    if (!this.#isAllowed(uid, access, name)) throw refuse();
  }

  /** What the app writes, as far as the rules let it. */
  commitAs(uid: string | undefined, writes: Write[]) {
    for (const write of writes) this.authorize(uid, 'write', nameOf(write));
    // The check runs before anything is stored, so find still gives the state before the commit.
    // It compares that with the final state of each document, not with the steps between.
    return this.commit(writes, (name, after) => {
      if (!mayChange(name.replace(ROOT, ''), this.find(name)?.fields, after?.fields)) throw refuse();
    });
  }

  /** All writes or none. */
  commit(writes: Write[], check?: (name: string, after: StoredDocument | undefined) => void) {
    const time = this.now();
    // An undefined entry marks a deletion, which is why has is asked before get below: a later
    // write to the same document must see it as gone, not as it is still stored.
    const staged = new Map<string, StoredDocument | undefined>();
    const writeResults = writes.map((write) => {
      const name = nameOf(write);
      const old = staged.has(name) ? staged.get(name) : this.find(name);
      checkPrecondition(write, old);
      // Only a condition: nothing is staged, so this write alone notifies nobody.
      if (write.verify) return {};
      if (write.delete) {
        staged.set(name, undefined);
        return { updateTime: time };
      }
      const { document, transformResults } = applyUpdate(write, old, time);
      staged.set(name, document);
      return { updateTime: time, transformResults };
    });
    for (const [name, document] of staged) check?.(name, document);
    // Storing waits until every write and check has passed, so an error above leaves the
    // collections as they were.
    for (const [name, document] of staged) this.#store(name, document);
    this.#notifyLater([...staged.keys()].map(collectionOf));
    return { writeResults, commitTime: time };
  }

  #store(name: string, document: StoredDocument | undefined) {
    const path = collectionOf(name);
    const collection = this.#collections.get(path) ?? new Map<string, StoredDocument>();
    this.#collections.set(path, collection);
    if (document) collection.set(name, document);
    else collection.delete(name);
  }

  /** The answer to the writer goes out first; the listeners follow, once for all that changes at a time. */
  #notifyLater(collections: string[]) {
    // An empty set means that no round is waiting. Commits that come before the round runs just
    // add their collections to it.
    if (!this.#changed.size && collections.length) {
      setImmediate(() => {
        const changed = this.#changed;
        // Replaced before the listeners run, so a commit from within a listener starts a new round
        // rather than changing the set being handed out.
        this.#changed = new Set();
        for (const listener of this.#listeners) {
          try {
            listener(changed);
          } catch (error) {
            console.error('A listener to documents failed:', error);
          }
        }
      });
    }
    for (const collection of collections) this.#changed.add(collection);
  }

  onChange(listener: (collections: Set<string>) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  /** Transactions and counts are the only things the client asks for by plain requests. */
  rest(method: string, parent: string, request: RestRequest, uid: string | undefined): unknown {
    const readTime = this.now();
    if (method === 'commit') return this.commitAs(uid, request.writes ?? []);
    if (method === 'batchGet') {
      // One refused name fails the whole batch, while a missing document gets an answer in its
      // place.
      return (request.documents ?? []).map((name) => {
        this.authorize(uid, 'read', name);
        const found = this.find(name);
        return found ? { found, readTime } : { missing: name, readTime };
      });
    }
    if (method === 'runAggregationQuery' && request.structuredAggregationQuery) {
      const { structuredQuery, aggregations } = request.structuredAggregationQuery;
      const found = this.query(uid, parent, structuredQuery);
      return [{ result: { aggregateFields: aggregate(found, aggregations) }, readTime }];
    }
    throw new RpcError('UNIMPLEMENTED', method);
  }
}
