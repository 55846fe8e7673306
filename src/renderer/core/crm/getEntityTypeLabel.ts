/*
 * Looks up the translated label for a type of CRM record.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import type { IntegrationEntityType } from '@/renderer/data';

/**
 * Being Partial, the table compiles with types left out: "users", for one, has no entry and gets
 * the fallback label. A new type needs an entry here to be named.
 */
const LABELS: Partial<Record<IntegrationEntityType, TranslationEntry>> = {
  companies: k.global_description_company_hubspot,
  deals: k.global_description_deals_hubspot,
  contacts: k.global_description_contacts_hubspot,
  tickets: k.global_description_tickets_hubspot,
  accounts: k.global_description_accounts_salesforce,
  leads: k.global_description_leads_salesforce,
  opportunities: k.global_description_opportunities_salesforce,
  cases: k.global_description_cases_salesforce,
  building_objects: k.global_description_building_objects_salesforce_kestrom,
  building_objects_leads: k.global_description_leads_salesforce_kestrom,
};

export const getEntityTypeLabel = (type: IntegrationEntityType): string =>
  t(LABELS[type] ?? k.global_description_fallback_entity_type);
