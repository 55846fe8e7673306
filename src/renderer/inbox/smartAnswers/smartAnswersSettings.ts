/*
 * Holds the dialog request that opens the settings at smart answers.
 */
import type { RoutedDialogRequest } from '@/renderer/store';

export const SMART_ANSWERS_SETTINGS: RoutedDialogRequest = {
  type: 'settings',
  subPath: 'ai-features/hasSmartAnswers',
};
