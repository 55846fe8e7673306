import { sha1 } from 'js-sha1';
import type { IntegrationEntityState, IntegrationEntityType } from '@/renderer/data';

/** A CRM record that a call can be logged against. */
export type IntegrationEntity = {
  id: string;
  type: IntegrationEntityType;
  /** The integration's name. */
  source: string;
  label?: string;
  /** Set once the call has been logged to it. */
  logId?: string;
  owner?: string;
  state?: IntegrationEntityState;
  additionalProperties?: { isOpen?: boolean } | null;
};

type EntityIdentity = Pick<IntegrationEntity, 'id' | 'type' | 'source' | 'owner'>;

export const toEntityReference = ({ id, type, source }: EntityIdentity) => ({ id, type, source });

/** Equal for equal values, whatever the order of the keys. */
export const recordHash = (record: Record<string, unknown>): string =>
  sha1(JSON.stringify(Object.entries(record).sort(([a], [b]) => (a < b ? -1 : 1))));

export const entityHash = ({ id, type, source, owner }: EntityIdentity, withOwner = false): string =>
  recordHash(withOwner && owner ? { id, type, source, owner } : { id, type, source });

export const sameEntity = (entity: EntityIdentity) => (other: EntityIdentity) =>
  other.id === entity.id && other.type === entity.type && other.source === entity.source;

export function sameEntitySet(a: readonly EntityIdentity[], b: readonly EntityIdentity[]): boolean {
  const hashes = (entities: readonly EntityIdentity[]) => entities.map((entity) => entityHash(entity)).sort();
  return a.length === b.length && hashes(a).join() === hashes(b).join();
}

/** Every entity once, in the order of its first place; the one that was already logged wins. */
export function mergeEntities<T extends IntegrationEntity>(...lists: (readonly T[])[]): T[] {
  const merged = new Map<string, T>();
  for (const entity of lists.flat()) {
    const hash = entityHash(entity);
    const taken = merged.get(hash);
    if (!taken || (!taken.logId && entity.logId)) merged.set(hash, entity);
  }
  return [...merged.values()];
}

type Ranked = Partial<Pick<IntegrationEntity, 'type' | 'additionalProperties'>>;
const first = (isFirst: (entity: Ranked) => boolean) => (a: Ranked, b: Ranked) =>
  Number(isFirst(b)) - Number(isFirst(a));

export const openEntitiesFirst = first((entity) => entity.additionalProperties?.isOpen === true);
export const contactsFirst = first((entity) => entity.type === 'contacts');
