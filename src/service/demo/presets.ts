/*
 * Holds ready-made phone providers, surveys and questions for smart answers. The key of each
 * record serves as the id of its document when the database is seeded. Surveys and questions are
 * typed as the input of their schemas, before parsing, and their times are worked out once, when
 * the module loads.
 */
import type { z } from 'zod';
import type { SmartAnswersQuestionSchema, SurveyDocumentSchema } from '@/renderer/data';
import type { ProviderDocument } from './records';
import { daysAgo } from './time';

/** How phones of the classic PBX are set up. */
export const PROVIDERS: Record<string, ProviderDocument> = {
  parlona: {
    displayName: 'Parlona',
    registrars: { options: ['sip.parlona.example'], prefilled: true },
    outboundProxy: '',
    logoUrl: '/icon.svg',
    logoBackgroundColor: '#ffffff',
    faqUrl: { DE: '/web-app/telefone', EN: '/web-app/phones' },
    labels: {
      sipConfigurationName: { DE: 'Name des Telefons', EN: 'Name of the phone' },
      sipUserName: { DE: 'SIP-ID', EN: 'SIP ID' },
      sipUserNamePlaceholder: { DE: 'z. B. w201e1', EN: 'e.g. w201e1' },
      sipPassword: { DE: 'SIP-Passwort', EN: 'SIP password' },
    },
  },
};

/**
 * A negative number of days lies ahead: daysAgo(-90) lets the survey expire 90 days after the
 * start of the service. The field key repeats the record's own key.
 */
export const SURVEYS: Record<string, z.input<typeof SurveyDocumentSchema>> = {
  transfers: {
    key: 'transfers',
    title: { DE: 'Wie gut verbindet es sich?', EN: 'How well do transfers work?' },
    description: { DE: 'Drei Fragen, eine Minute.', EN: 'Three questions, one minute.' },
    surveyUrl: { DE: '/web-app/umfrage', EN: '/web-app/survey' },
    testAccountOnly: false,
    enabled: true,
    expires: daysAgo(-90),
  },
};

/** Questions that a user keeps for new sets of smart answers. */
export const SMART_ANSWERS_QUESTIONS: Record<
  string,
  Omit<z.input<typeof SmartAnswersQuestionSchema>, 'id'>
> = {
  budget: { question: 'What may it cost?', createdAt: daysAgo(45) },
  contact: { question: 'Who decides?', createdAt: daysAgo(44) },
};
