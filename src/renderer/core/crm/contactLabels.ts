/*
 * Maps contact scopes and form attributes to translation entries, and sets the order and sample
 * texts of the form's fields. The tables are typed by their keys, so a new scope or attribute
 * doesn't compile until it has a label.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import type { ContactScope, IntegrationContactAttribute, IntegrationContactScope } from '@/renderer/data';

/** Who can see a contact. */
export const contactScopeLabels: Record<IntegrationContactScope, TranslationEntry> = {
  PRIVATE: k.contactDetail_title_scopeLabel_private,
  SHARED: k.contactDetail_title_scopeLabel_shared,
  INTERNAL: k.contactDetail_title_scopeLabel_internal,
};

/**
 * Holds entries rather than finished texts; t runs at each lookup.
 */
const listScopeLabels: Record<ContactScope, TranslationEntry> = {
  all: k.global_contactScope_all,
  contacts: k.global_contactScope_contacts,
  team: k.global_contactScope_team,
};

/** Which contacts a list shows. */
export const getContactScopeLabel = (listScope: ContactScope): string => t(listScopeLabels[listScope]);

/**
 * SCOPE has a label here but no place in the order below, as it is labelled as a checkbox and not
 * a text field.
 */
export const contactAttributeLabels: Record<IntegrationContactAttribute, TranslationEntry> = {
  FULL_NAME: k.global_textInput_fullName_label,
  FIRST_NAME: k.global_textInput_firstName_label,
  LAST_NAME: k.global_textInput_lastName_label,
  EMAIL: k.global_textInput_email_label,
  ORGANIZATION: k.global_textInput_oranisation_label,
  SCOPE: k.contactDetail_checkbox_scope_label,
};

/** The order of a form's text fields. */
export const contactAttributeOrder = [
  'FIRST_NAME',
  'LAST_NAME',
  'FULL_NAME',
  'ORGANIZATION',
  'EMAIL',
] as const;

/**
 * Keyed by the order above, so a field added there needs a sample here too.
 */
export const contactAttributePlaceholders: Record<(typeof contactAttributeOrder)[number], string> = {
  FIRST_NAME: 'Robin',
  LAST_NAME: 'Sommer',
  FULL_NAME: 'Robin Sommer',
  ORGANIZATION: 'Sommer & Co.',
  EMAIL: 'robin@sommer.example',
};
