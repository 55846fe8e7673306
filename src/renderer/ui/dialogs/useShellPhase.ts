import { useState } from 'react';
import { type DialogRequest, useDialogState } from '@/renderer/store';
import type { DialogShellType } from './DialogShell';

/**
 * Once the shell began to close it goes on closing, also when another dialog takes over the store's one
 * mark for the closing animation; only a new request opens it again. And it waits for an open confirm
 * dialog, which has to be answered first.
 */
export function useShellPhase(type: DialogShellType, animatingOut: boolean) {
  const { confirmDialog, currentDialog } = useDialogState();
  const request = [confirmDialog, currentDialog].find((candidate) => candidate?.type === type);
  const [left, setLeft] = useState<{ request?: DialogRequest | null }>();
  const [isWaiting, setIsWaiting] = useState(type !== 'confirm' && confirmDialog !== null);

  if (animatingOut && !left) setLeft({ request });
  if (!animatingOut && left && request && request !== left.request) setLeft(undefined);
  if (isWaiting && !confirmDialog) setIsWaiting(false);

  if (animatingOut || left) return 'closing';
  return isWaiting ? 'waiting' : 'open';
}
