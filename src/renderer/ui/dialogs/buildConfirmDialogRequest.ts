/*
 * Builds a confirm request without title, checkbox or cancel handling, which leaves those to
 * ConfirmDialog's defaults.
 */
import type { ReactNode } from 'react';
import type { ConfirmDialogParams, ConfirmDialogRequest } from '@/renderer/store';

export const buildConfirmDialogRequest = (
  text: ReactNode,
  actionLabel: string,
  onAction: ConfirmDialogParams['onAction'],
): ConfirmDialogRequest => ({ type: 'confirm', params: { text, onAction, actionLabel } });
