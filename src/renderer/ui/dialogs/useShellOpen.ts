import { useState } from 'react';
import { type DialogRequest, useDialogState } from '@/renderer/store';
import type { DialogShellType } from './DialogShell';

/**
 * Whether the shell is open. Once it began to close it stays closed, also when another dialog takes over
 * the store's one mark for the closing animation; only a new request for it opens it again.
 */
export function useShellOpen(type: DialogShellType, animatingOut: boolean) {
  const { confirmDialog, currentDialog } = useDialogState();
  const request = [confirmDialog, currentDialog].find((candidate) => candidate?.type === type);
  const [left, setLeft] = useState<{ request?: DialogRequest | null }>();

  if (animatingOut && !left) setLeft({ request });
  if (!animatingOut && left && request && request !== left.request) setLeft(undefined);
  return !animatingOut && !left;
}
