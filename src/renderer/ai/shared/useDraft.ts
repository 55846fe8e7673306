import pLimit from 'p-limit';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { useDebouncedEffect } from '@/renderer/ui';
import { useUnsavedNotice } from './useUnsavedNotice';

/** How long a saved draft stands in for the stored value, which a listener brings a little later. */
const ECHO_LIMIT_MS = 5000;

type DraftOptions<Value> = {
  delayMs: number;
  save: (value: Value) => Promise<unknown>;
  logMessage: string;
  isSame?: (a: Value, b: Value) => boolean;
  /** A draft that isn't worth saving yet is kept while the editor is shown. */
  isWorthSaving?: (value: Value) => boolean;
  /** Runs when the editor is gone and everything is saved. */
  onLeft?: () => void;
};

/**
 * Edits a stored value with debounced autosave. Saves go one at a time, and leaving saves at once. A draft hides
 * the stored value until it is saved, so neither a snapshot nor a failure takes typed text away.
 */
export function useDraft<Value>(stored: Value, options: DraftOptions<Value>) {
  const { delayMs, isSame = Object.is } = options;
  const notice = useUnsavedNotice();
  const [draft, setDraft] = useState<{ value: Value; isSaved?: boolean }>();
  const [inTurn] = useState(() => pLimit(1));
  const unsaved = useRef<{ value: Value }>(undefined);
  const hasLeft = useRef(false);
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });

  if (draft?.isSaved && isSame(draft.value, stored)) setDraft(undefined);
  useDebouncedEffect(
    () => draft?.isSaved && setDraft((shown) => (shown === draft ? undefined : shown)),
    [draft],
    ECHO_LIMIT_MS,
  );

  async function saveUnsaved() {
    const { save, logMessage, isWorthSaving = () => true } = latest.current;
    const edit = unsaved.current;
    if (edit && isWorthSaving(edit.value)) {
      try {
        await withWriteLimit(() => save(edit.value));
      } catch (error) {
        appLogger.error(logMessage, error);
        return notice.show(flush);
      }
      notice.hide();
      if (unsaved.current !== edit) return;
      unsaved.current = undefined;
      setDraft({ value: edit.value, isSaved: true });
    }
    if (hasLeft.current && inTurn.pendingCount === 0) latest.current.onLeft?.();
  }
  const flush = (): Promise<void> => inTurn(saveUnsaved);
  useDebouncedEffect(() => draft && !draft.isSaved && flush(), [draft], delayMs);

  const flushLatest = useEffectEvent(flush);
  useEffect(() => {
    const onPageHide = () => void flushLatest();
    hasLeft.current = false;
    window.addEventListener('pagehide', onPageHide);
    return () => {
      window.removeEventListener('pagehide', onPageHide);
      hasLeft.current = true;
      void flushLatest();
    };
  }, []);

  return {
    value: draft ? draft.value : stored,
    flush,
    edit(value: Value) {
      unsaved.current = { value };
      setDraft(unsaved.current);
    },
    /** Deletes the stored value behind any running save, which would bring it back. A failure keeps the draft. */
    remove: (deleteStored: () => Promise<boolean>) =>
      inTurn(async () => {
        const edit = unsaved.current;
        unsaved.current = undefined;
        const isDeleted = await deleteStored();
        if (isDeleted) notice.hide();
        else unsaved.current ??= edit;
        return isDeleted;
      }),
  };
}
