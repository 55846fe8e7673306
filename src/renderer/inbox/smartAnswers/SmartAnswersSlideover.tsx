/*
 * Shows the answers that were generated for a call's transcript, by the questions of a chosen set.
 * The live event supplies the answers, the set they belong to and the transcript, and everything
 * shown is derived from it on each render. Choosing a set or regenerating goes through
 * `useSmartAnswers`, and so do copying and deleting. A spinner takes the place of the answers
 * meanwhile, while the menu and the choice of set stay in view.
 */
import { k, t } from '@/i18n';
import { SMART_ANSWERS_SETTINGS } from '@/renderer/ai/smartAnswers/questionSets';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { useInboxEvent } from '@/renderer/integrations/callLogging/documents/useInboxEvent';
import {
  hasPartItems,
  isPartProcessing,
  type SlideOverParams,
  showDialog,
  useAppDispatch,
  useCurrentUser,
  useSmartAnswersSets,
} from '@/renderer/store';
import { MenuItem, Select, Spinner } from '@/renderer/ui';
import { AiResultSlideOver } from '../detail/AiResultSlideOver';
import { DetailBody, DetailNotice } from '../detail/DetailBody';
import { Hint } from '../detail/Hint';
import { SectionMenu } from '../detail/SectionMenu';
import { listQuestions } from './listQuestions';
import { SmartAnswerItem } from './SmartAnswerItem';
import styles from './SmartAnswersSlideover.module.css';
import { useSmartAnswers } from './useSmartAnswers';

/**
 * Stands in for a set's id in the select, so no real set may have this id.
 */
const NO_SETS = 'no-sets';

export function SmartAnswersSlideover({ inboxEventIdentifier, contactId }: SlideOverParams['smartAnswers']) {
  const dispatch = useAppDispatch();
  const { webUserId } = useCurrentUser();
  const { sets } = useSmartAnswersSets();
  const { event } = useInboxEvent(inboxEventIdentifier);
  const { isRegenerating, regenerate, copy, copyToNote, deleteAll, deleteOne } = useSmartAnswers(
    inboxEventIdentifier,
    event,
  );

  // The event may be undefined or null and may have no documentation. The empty object lets all of
  // these pass as "no answers, no transcript".
  const { smartAnswers, transcription } = event?.documentation ?? {};
  const answers = smartAnswers?.items ?? [];
  // Undefined when the call has no set yet, or when its set is no longer among the user's. The
  // select then shows its placeholder, and the menu has no entry to regenerate.
  const activeSet = sets.find(({ id }) => id === smartAnswers?.setId);
  const isOwner = event?.owner === webUserId;
  // Busy from the request until it ends, while the event hasn't come, and while the document
  // itself says that the answers are being processed. A null event isn't busy: it gives an empty
  // set of answers, and 0 as the start of the call.
  const isBusy = isRegenerating || event === undefined || isPartProcessing(smartAnswers);
  const hasAnswers = hasPartItems(smartAnswers);
  // False until the event has come, so that the hint doesn't flash up and the select isn't
  // disabled while it loads.
  const isTranscriptMissing = !!event && !transcription?.items?.length;
  const openSettings = () => dispatch(showDialog(SMART_ANSWERS_SETTINGS));

  // Choosing a set generates the answers anew with it, and only that is tracked. The entry that
  // stands in for missing sets just opens the settings.
  function chooseSet(setId: string) {
    if (setId === NO_SETS) return void openSettings();
    regenerate(setId);
    amplitudeTrack({
      name: 'Smart Answers Set Reassigned',
      properties: { call_id: event?.call.sessionId ?? null },
    });
  }

  // The entries follow what there is to work on. Regenerating needs a known set, and is disabled
  // without transcript items or while it is already running. Copying and deleting need answers,
  // and copying to the note is offered only to the call's owner. The way to the settings is there
  // in each case.
  const menu = (
    <SectionMenu>
      {activeSet && (
        <MenuItem
          disabled={!hasPartItems(transcription) || isRegenerating}
          onClick={() => regenerate(activeSet.id)}
        >
          <Icons.Refresh size={16} />
          {t(k.smartAnswersSlideOverView_menu_regenerate_label)}
        </MenuItem>
      )}
      {hasAnswers && isOwner && (
        <MenuItem onClick={copyToNote && (() => copyToNote(answers, 'all'))}>
          <Icons.Note size={16} />
          {t(k.smartAnswersSlideOverView_menu_copyToNote_label)}
        </MenuItem>
      )}
      {hasAnswers && (
        <MenuItem onClick={() => copy(answers, 'all')}>
          <Icons.Copy size={16} />
          {t(k.smartAnswersSlideOverView_menu_copy_label)}
        </MenuItem>
      )}
      <MenuItem onClick={openSettings}>
        <Icons.Edit size={16} />
        {t(k.smartAnswersSlideOverView_menu_settings_label)}
      </MenuItem>
      {hasAnswers && (
        <MenuItem critical onClick={deleteAll}>
          <Icons.Delete size={16} />
          {t(k.smartAnswersSlideOverView_menu_delete_label)}
        </MenuItem>
      )}
    </SectionMenu>
  );

  // Without a transcript there is nothing to generate answers from, so the select is disabled and
  // a hint says why. The hint is left out where the transcript was deleted. A user without sets
  // finds a single entry that leads to the settings, instead of an empty list.
  const setChoice = (
    <div className={styles.setChoice}>
      <Select value={activeSet?.id ?? null} onChange={chooseSet} disabled={isTranscriptMissing}>
        <Select.Trigger
          label={t(k.smartAnswers_slideover_active_set_label)}
          placeholder={t(k.smartAnswers_slideover_active_set_placeholder)}
        >
          {activeSet?.title}
        </Select.Trigger>
        <Select.List>
          {sets.map(({ id, title }) => (
            <Select.List.Item key={id} value={id}>
              {title}
            </Select.List.Item>
          ))}
          {sets.length === 0 && (
            <Select.List.Item value={NO_SETS}>
              {t(k.smartAnswers_slideover_create_set_select_option)}
            </Select.List.Item>
          )}
        </Select.List>
      </Select>
      {isTranscriptMissing && transcription?.status !== 'deleted' && (
        <Hint>
          <Icons.Info size={16} />
          {t(k.smartAnswers_slideover_no_summary_users_hint)}
        </Hint>
      )}
    </div>
  );

  // The owner is null until the event has come. `listQuestions` brings the set's questions and the
  // answers together, and an item without an answer gets no actions.
  return (
    <AiResultSlideOver
      headline={t(k.smartAnswers_section_title)}
      actions={menu}
      subHeader={setChoice}
      detail={{ inboxEventIdentifier, contactId, owner: event?.owner ?? null }}
    >
      {isBusy ? (
        <DetailNotice>
          <Spinner size="large" />
          {t(k.smartAnswers_preview_button_title_loading)}
        </DetailNotice>
      ) : (
        <DetailBody>
          {listQuestions(activeSet, answers, event?.call.startedAt.toMillis() ?? 0).map(
            ({ id, title, answer }) => (
              <SmartAnswerItem
                key={id}
                title={title}
                text={answer?.answer}
                isOwner={isOwner}
                actions={
                  answer && {
                    copyToNote: copyToNote && (() => copyToNote([answer], 'single')),
                    // The same functions copy all answers from the menu above, so a single one
                    // goes in as a list of one, and "single" tells the two cases apart.
                    copy: () => copy([answer], 'single'),
                    delete: () => deleteOne(answer),
                  }
                }
              />
            ),
          )}
        </DetailBody>
      )}
    </AiResultSlideOver>
  );
}
