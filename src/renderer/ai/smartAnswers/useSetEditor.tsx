/*
 * Edits one set through a draft that is handed the save function and the delay, and that starts
 * from the stored set or, failing that, from a blank one. The first save of a new set creates the
 * document, and later ones update it once the store has it. Two refs carry what the store can't
 * tell yet: whether the set was created here, and which versions this visit began and ended with.
 * Leaving reports the visit as a whole, while deleting clears it first.
 */
import { useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type SmartAnswersSet, Timestamp } from '@/renderer/data';
import {
  assignSmartAnswersSet,
  cleanUpSmartAnswersSet,
  createSmartAnswersSet,
  deleteSmartAnswersSet,
  showDialog,
  updateSmartAnswersSetDocument,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  useSmartAnswersSets,
} from '@/renderer/store';
import { useAttempt, useConfirmDialog, useIsMounted } from '@/renderer/ui';
import { useDraft } from '../shared/useDraft';
import {
  createQuestion,
  isSameSet,
  NEW_SET_ID,
  SMART_ANSWERS_SETTINGS,
  trackSmartAnswersSetChange,
  trackSmartAnswersSetSave,
} from './questionSets';

const AUTOSAVE_DELAY_MS = 300;

/** One set with autosave. A new one has its id from the start and is stored with its first question. */
export function useSetEditor(routeId: string) {
  const dispatch = useAppDispatch();
  const { id: uid } = useCurrentUser();
  const { channels } = useAccountState();
  const { sets, setsStatus } = useSmartAnswersSets();
  const attempt = useAttempt();
  const askToConfirm = useConfirmDialog();
  const isMounted = useIsMounted();
  const isNew = routeId === NEW_SET_ID;
  // Made once per mount, so a new set keeps the same id through every render and every save.
  const [blank] = useState<SmartAnswersSet>(() => ({
    id: isNew ? crypto.randomUUID() : routeId,
    title: '',
    questions: [createQuestion()],
    createdAt: Timestamp.now(),
  }));
  const { id } = blank;
  const stored = sets.find((set) => set.id === id);
  /** The store hears of a new set only a little after it is written. */
  const wasCreated = useRef(false);
  // True from the moment the creation has succeeded, even if the store has not caught up.
  const exists = () => !!stored || wasCreated.current;

  /** The first and the last version of this visit, for the report on leaving. */
  const visit = useRef<{ first: SmartAnswersSet; last: SmartAnswersSet }>(undefined);

  // Two writes for each channel: three channels give six assignments, sent together.
  function assignToAllChannels() {
    const writes = channels.flatMap((channel) =>
      (['outbound', 'inbound'] as const).map((direction) =>
        assignSmartAnswersSet(uid, id, channel.id, direction),
      ),
    );
    return Promise.all(writes);
  }

  async function save(set: SmartAnswersSet) {
    const { id: _, ...fields } = set;
    // A new set is updated only when it was created here and the store has it. Until both hold,
    // saving goes through creation again under the same id, so no second set arises.
    if (stored && (!isNew || wasCreated.current)) {
      await updateSmartAnswersSetDocument(uid, id, fields);
      // The first version stays fixed and the last one moves on with each save, so the two span
      // the whole visit.
      visit.current = { first: visit.current?.first ?? stored, last: set };
      return trackSmartAnswersSetSave(stored, set);
    }
    await createSmartAnswersSet(uid, fields, id);
    visit.current = { first: visit.current?.first ?? set, last: set };
    // A repeated creation ends here, so the start is reported and the channels are assigned just
    // once.
    if (wasCreated.current) return;
    wasCreated.current = true;
    amplitudeTrack({ name: 'Smart Answers Set Creation Started', properties: { set_id: id } });
    // The list may be empty or already hold this very set; both count as the first. Before the
    // sets are loaded an empty list proves nothing, hence the check of the status.
    const isFirst = setsStatus === 'loaded' && sets.every((other) => other.id === id);
    if (isFirst) await attempt('Could not assign the first smart answers set', assignToAllChannels);
  }

  const draft = useDraft(stored ?? blank, {
    key: id,
    delayMs: AUTOSAVE_DELAY_MS,
    save,
    logMessage: 'Error updating smart answers set',
    isSame: isSameSet,
    // A new set with only a title is not stored yet. Once it exists, every change may be saved,
    // also one that empties the last question.
    isWorthSaving: ({ questions }) => exists() || questions.some(({ question }) => question.trim()),
    onLeft() {
      if (visit.current) trackSmartAnswersSetChange(visit.current.first, visit.current.last);
      // The clean-up logs its own failure, and the next one makes up for it.
      if (exists()) cleanUpSmartAnswersSet(uid, id).catch(() => {});
    },
  });

  const showOverview = () => isMounted() && dispatch(showDialog(SMART_ANSWERS_SETTINGS));

  async function remove() {
    // With nothing stored there is nothing to delete, and the result is true, so the removal goes
    // on as if it had succeeded.
    const deleteStored = async () =>
      !exists() || attempt('Error deleting smart answers set', () => deleteSmartAnswersSet(uid, id));
    if (!(await draft.remove(deleteStored))) return;
    // Has to come before the overview opens: otherwise leaving would report a change to a set that
    // is gone.
    visit.current = undefined;
    if (exists()) amplitudeTrack({ name: 'Smart Answers Set Deleted', properties: { set_id: id } });
    showOverview();
  }

  function confirmDeletion() {
    // An unsaved set goes without a question to the user.
    if (!exists()) return void remove();
    const text = (
      <>
        {t(k.aiFeatures_smartAnswers_settings_detail_confirm_delete_set)}
        <br />
        {t(k.aiFeatures_smartAnswers_settings_detail_confirm_delete_set_2)}
      </>
    );
    askToConfirm({ text, critical: true, onAction: remove });
  }

  return {
    /** Absent while the store has no set of that id. */
    set: isNew || draft.value !== blank ? draft.value : undefined,
    // The given fields are laid over the current draft, so a caller passes just what changed.
    change: (fields: Partial<SmartAnswersSet>) => draft.edit({ ...draft.value, ...fields }),
    saveNow: draft.flush,
    deleteSet: confirmDeletion,
  };
}
