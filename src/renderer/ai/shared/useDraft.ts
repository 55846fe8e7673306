import pLimit, { type LimitFunction } from 'p-limit';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { ECHO_LIMIT_MS } from '@/renderer/core/PendingValue';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { useDebouncedEffect, useReloadQuestion } from '@/renderer/ui';
import { useUnsavedNotice } from './useUnsavedNotice';

type Draft<Value> = { value: Value; isSaved?: boolean };
type Desk<Value> = {
  draft?: Draft<Value>;
  isLeft: boolean;
  inTurn: LimitFunction;
  notice: ReturnType<typeof useUnsavedNotice>;
};
/** Of the editors that were left before everything was saved. Whoever comes back meanwhile goes on from there. */
const leftDesks = new Map<string, Desk<unknown>>();

type DraftOptions<Value> = {
  /** Tells the value from all others that are edited like this, also from another user's. */
  key: string;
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
  const { key, delayMs, isSame = Object.is } = options;
  const newNotice = useUnsavedNotice();
  const [desk] = useState(
    () =>
      (leftDesks.get(key) as Desk<Value> | undefined) ?? {
        isLeft: false,
        inTurn: pLimit(1),
        notice: newNotice,
      },
  );
  const { inTurn, notice } = desk;
  const [draft, setDraft] = useState(desk.draft);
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
    const edit = desk.draft;
    if (edit && !edit.isSaved && isWorthSaving(edit.value)) {
      try {
        await withWriteLimit(() => save(edit.value));
      } catch (error) {
        appLogger.error(logMessage, error);
        return notice.show(flush);
      }
      notice.hide();
      if (desk.draft !== edit) return;
      desk.draft = { value: edit.value, isSaved: true };
    }
    setDraft((shown) => shown && desk.draft);
    if (!desk.isLeft || inTurn.pendingCount > 0) return;
    leftDesks.delete(key);
    latest.current.onLeft?.();
  }
  const flush = (): Promise<void> => inTurn(saveUnsaved);
  useDebouncedEffect(() => draft && !draft.isSaved && flush(), [draft], delayMs);

  useReloadQuestion(!!draft && !draft.isSaved && (options.isWorthSaving?.(draft.value) ?? true));
  const flushLatest = useEffectEvent(flush);
  useEffect(() => {
    desk.isLeft = false;
    return () => {
      desk.isLeft = true;
      leftDesks.set(key, desk);
      void flushLatest();
    };
  }, [key, desk]);

  return {
    value: draft ? draft.value : stored,
    flush,
    edit(value: Value) {
      desk.draft = { value };
      setDraft(desk.draft);
    },
    /** Deletes the stored value behind any running save, which would bring it back. A failure keeps the draft. */
    remove: (deleteStored: () => Promise<boolean>) =>
      inTurn(async () => {
        const edit = desk.draft;
        desk.draft = undefined;
        const isDeleted = await deleteStored();
        if (isDeleted) notice.hide();
        else desk.draft ??= edit;
        return isDeleted;
      }),
  };
}
