/*
 * Finds the words for a phone number's label, through a table of known labels or, before that,
 * through the number's type.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import type { PhoneNumberType } from './phoneNumbers';

/**
 * Keys must match exactly: `WORK` is translated, while `Work` counts as the user's own label and
 * comes back as it is.
 */
const phoneNumberLabelTexts: Partial<Record<string, TranslationEntry>> = {
  HOME: k.global_text_phoneNumberType_home,
  WORK: k.global_text_phoneNumberType_work,
  MOBILE: k.global_text_phoneNumberType_mobile,
  HOMEFAX: k.global_text_phoneNumberType_homeFax,
  WORKFAX: k.global_text_phoneNumberType_workFax,
  OTHERFAX: k.global_text_phoneNumberType_otherFax,
  PAGER: k.global_text_phoneNumberType_pager,
  WORKMOBILE: k.global_text_phoneNumberType_workMobile,
  WORKPAGER: k.global_text_phoneNumberType_workPager,
  MAIN: k.global_text_phoneNumberType_standard,
  GOOGLEVOICE: k.global_text_phoneNumberType_googleVoice,
  OTHER: k.global_text_phoneNumberType_other,
  DIRECTDIAL: k.global_text_phoneNumberType_directDial,
};

/** The label in the interface language; labels of the user's own stay as they are. */
export function translatePhoneNumberLabel(label: string | null): string {
  if (label === null) return t(k.global_text_phoneNumberType_unknown);
  const text = phoneNumberLabelTexts[label];
  return text ? t(text) : label;
}

/**
 * The type wins over the label: a short number that got the default label `WORK` still reads as
 * direct dial. A `null` label is checked even earlier, so a direct-dial number without a label is
 * shown as unknown.
 */
export function getPhoneNumberLabelText(label: string | null, type: PhoneNumberType): string {
  if (label === null || type === 'INVALID') return t(k.global_text_phoneNumberType_unknown);
  return type === 'DIRECT_DIAL'
    ? t(k.global_text_phoneNumberType_directDial)
    : translatePhoneNumberLabel(label);
}
