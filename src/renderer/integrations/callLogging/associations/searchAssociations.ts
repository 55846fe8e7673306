/*
 * Searches labelled records and returns one group per type, each with a display label and its
 * sorted hits.
 */
import { searchLocalDocuments } from '@/renderer/contacts/search/searchLocalDocuments';
import { contactsFirst, openEntitiesFirst } from '@/renderer/core/crm/entities';
import { getEntityTypeLabel } from '@/renderer/core/crm/getEntityTypeLabel';
import type { LabeledEntity } from './useLabeledEntities';

/** The records whose label holds the text, by type: contacts first, and open deals before closed ones. */
export function searchAssociations(associations: readonly LabeledEntity[], text: string) {
  const hits = searchLocalDocuments(associations, text, ['label'], true);
  // Types are taken from the hits, so there are no empty groups, and a search without hits gives
  // an empty array. Groups that contactsFirst ranks equally are ordered by their display label.
  return [...new Set(hits.map(({ document }) => document.type))]
    .map((type) => ({
      type,
      label: getEntityTypeLabel(type),
      items: hits
        .filter(({ document }) => document.type === type)
        .sort((a, b) => openEntitiesFirst(a.document, b.document)),
    }))
    .sort((a, b) => contactsFirst(a, b) || a.label.localeCompare(b.label));
}
