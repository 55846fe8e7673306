/*
 * Derives the records around a contact from the contact itself instead of storing them. A lookup
 * of one record cuts the contact's id out of the record's id, builds the same list again and
 * searches it.
 */
import type { DorixContact, LabeledIntegrationEntity } from '@/renderer/data';
import { createRandom } from '../demo/random';
import { createProblem } from './problems';

const DEALS = [
  'Foyer, second order',
  'Office refit',
  'Sample set',
  'Service contract',
  'Terrace, phase 1',
  'Spare parts',
];

/** A CRM's records around a contact: itself, its company and its deals. */
export function listEntities(contact: DorixContact): LabeledIntegrationEntity[] {
  const { id, source, name, firstName, lastName, organization } = contact;
  const label = name ?? [firstName, lastName].filter(Boolean).join(' ');
  // The contact's id is the seed, because getEntity builds the list anew and must meet the same
  // deals. Changing the number or order of the draws below changes the deals of existing contacts.
  const random = createRandom(Number(id));
  const deals = Array.from(
    { length: random.below(4) },
    (_, index): LabeledIntegrationEntity => ({
      type: 'deals',
      source,
      id: `${id}-deal-${index + 1}`,
      label: random.pick(DEALS),
      additionalProperties: { isOpen: random.chance(0.7) },
    }),
  );
  return [
    { type: 'contacts', source, id, label: label || (organization ?? id) },
    ...(organization
      ? [{ type: 'companies' as const, source, id: `${id}-company`, label: organization }]
      : []),
    ...deals,
  ];
}

export function getEntity(
  findContact: (id: string) => DorixContact,
  type: string,
  id: string,
): LabeledIntegrationEntity {
  // "1234567-deal-2" leads to contact 1234567, and a plain contact id stays whole. The type must
  // match as well, so a deal's id asked for as a company is not found.
  const entities = listEntities(findContact(id.split('-')[0] ?? ''));
  const entity = entities.find((each) => each.type === type && each.id === id);
  if (!entity) throw createProblem(404, 'Entity not found', 'The CRM has no such record', 'ENTITY_NOT_FOUND');
  return entity;
}
