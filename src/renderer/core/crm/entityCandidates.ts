import type { IntegrationEntityType, SupportedIntegration } from '@/renderer/data';
import { getContactDisplayName } from './contactNames';
import { type ContactRecord, removeIntegrationPrefix } from './contactRecord';
import { entityHash, type IntegrationEntity, toEntityReference } from './entities';

export const getContactEntity = (contact: ContactRecord): IntegrationEntity => ({
  id: removeIntegrationPrefix(contact.source, contact.id),
  type: contact.type ?? 'contacts',
  source: contact.source,
  label: getContactDisplayName(contact).title,
});

/** A CRM lists the records of a person: a company's id would name a stranger there. */
export const canListEntities = (integration: SupportedIntegration | undefined, { type }: ContactRecord) =>
  type === 'contacts' && !!integration?.features.includes('CONTACT_INTEGRATION_ENTITIES_GET');

/** The records that a call with this contact can be logged to, each once. */
export function listEntityCandidates(
  contact: ContactRecord,
  dynamicEntities: readonly IntegrationEntity[],
): IntegrationEntity[] {
  const candidates = new Map<string, IntegrationEntity>();
  const related = contact.relatesTo as IntegrationEntity[];
  for (const entity of [getContactEntity(contact), ...related, ...dynamicEntities]) {
    // A relation is a bare reference: only its repeat tells its label, and whether a deal is closed.
    const hash = entityHash(entity);
    candidates.set(hash, { ...entity, ...candidates.get(hash) });
  }
  return [...candidates.values()];
}

const isClosedDeal = ({ type, additionalProperties }: IntegrationEntity) =>
  type === 'deals' && additionalProperties?.isOpen === false;

export const selectDefaultEntities = (
  candidates: readonly IntegrationEntity[],
  wantedTypes: readonly IntegrationEntityType[],
): IntegrationEntity[] =>
  candidates
    .filter((entity) => wantedTypes.includes(entity.type) && !isClosedDeal(entity))
    .map(toEntityReference);
