/*
 * Offers buttons that open the Smart Answers and small talk slide-overs of a call. The event's
 * documentation and a feature flag decide which buttons show, and with neither left the component
 * renders nothing. A click on Smart Answers either opens the results or, if there are no answers
 * and no questions to ask, leads to the settings by way of a snackbar.
 */
import { k, t } from '@/i18n';
import { SMART_ANSWERS_SETTINGS } from '@/renderer/ai/smartAnswers/questionSets';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { InboxEvent, InboxEventIdentifier } from '@/renderer/data';
import {
  hasPartItems,
  isCallAnalysisDisabled,
  setCurrentSlideover,
  showDialog,
  useAppDispatch,
  useFeatureFlags,
  useSmartAnswersSets,
} from '@/renderer/store';
import { Button, ButtonSize, NotificationTone, useSnackbar } from '@/renderer/ui';
import styles from './CiButtons.module.css';

/**
 * What is not inboxEvent is gathered into params and handed to the slide-overs, so a prop added
 * here travels there as well.
 */
type CiButtonsProps = {
  inboxEvent: InboxEvent;
  inboxEventIdentifier: InboxEventIdentifier;
  contactId?: string;
};

/** Lead to the results that have a slide-over of their own. */
export function CiButtons({ inboxEvent, ...params }: CiButtonsProps) {
  const dispatch = useAppDispatch();
  const { hasSmartAnswers } = useFeatureFlags();
  const { sets } = useSmartAnswersSets();
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const { transcription, summary, smartAnswers, smallTalk } = inboxEvent.documentation ?? {};
  // A transcript is enough for the button even before there are answers, whereas small talk needs
  // items of its own.
  const showsSmartAnswers = hasSmartAnswers && (hasPartItems(smartAnswers) || hasPartItems(transcription));
  const showsSmallTalk = hasPartItems(smallTalk);
  // Has to stay below the hooks, which must run on each render.
  if (isCallAnalysisDisabled(transcription, summary) || !(showsSmartAnswers || showsSmallTalk)) return null;

  function openSmartAnswers() {
    // Existing answers count even if the question sets have since been emptied. With no answers,
    // sets of [{ questions: [] }] give false and lead to the snackbar, while one question in one
    // set gives true.
    const isConfigured = smartAnswers?.items?.length || sets.some(({ questions }) => questions.length > 0);
    if (!isConfigured) return offerConfiguration();
    dispatch(setCurrentSlideover({ type: 'smartAnswers', params }));
    // Reached only when the results open, so the offer to configure is not counted as a view.
    amplitudeTrack({
      name: 'Smart Answers Call Detail Results Viewed',
      properties: { call_id: inboxEvent.call.sessionId },
    });
  }

  function offerConfiguration() {
    showSnackbar(t(k.smartAnswers_not_configured_snackbar_text), NotificationTone.CRITICAL, {
      renderActions: (id) => (
        <Button
          buttonSize={ButtonSize.SMALL}
          onClick={() => {
            dispatch(showDialog(SMART_ANSWERS_SETTINGS));
            closeSnackbar(id);
            amplitudeTrack({ name: 'Smart Answers No Config Prompt Clicked' });
          }}
        >
          {t(k.smartAnswers_not_configured_snackbar_button_label)}
        </Button>
      ),
    });
  }

  // This slide-over gets the whole event in its params; the Smart Answers one gets only the
  // identifier and contactId.
  const openSmallTalk = () =>
    dispatch(setCurrentSlideover({ type: 'smallTalkList', params: { ...params, inboxEvent } }));

  return (
    <div className={styles.buttons}>
      {showsSmartAnswers && (
        <Button buttonSize={ButtonSize.SMALL} dataTestId="smart-answers" onClick={openSmartAnswers}>
          {t(k.smartAnswers_preview_button_title)}
          <Icons.NavigateNext size={16} />
        </Button>
      )}
      {showsSmallTalk && (
        <Button buttonSize={ButtonSize.SMALL} dataTestId="small-talk" onClick={openSmallTalk}>
          {t(k.settingsLabs_settings_call_small_talk_title)}
          <Icons.NavigateNext size={16} />
        </Button>
      )}
    </div>
  );
}
