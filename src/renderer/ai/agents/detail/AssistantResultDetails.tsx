/*
 * Shows one result in the slide-over: the caller, the facts, the AI summary, the transcript and
 * the note, with feedback and the switch between open and done in the footer. What is drawn comes
 * from the slide-over's params, while writes go through useResultActions. The panel never alters
 * its own copy of the result, so a change becomes visible when the params are replaced, which
 * useResultDetails does as soon as fresh data differ from the shown ones.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ContactListItem } from '@/renderer/contacts/rows/ContactListItem';
import { PhoneNumberListItem } from '@/renderer/contacts/rows/PhoneNumberListItem';
import { useContactById } from '@/renderer/contacts/useContactById';
import { assistantFeedbackApi } from '@/renderer/core/api';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import {
  type AgentConfig,
  type AssistantFeedback,
  type AssistantResult,
  AssistantResultState,
} from '@/renderer/data';
import {
  hideSlideover,
  type SlideOverParams,
  setAssistantResultPrimaryTopic,
  setAssistantResultState,
  showDialog,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import {
  AiBadge,
  Button,
  ButtonType,
  DetailPageLayout,
  Menu,
  MenuItem,
  NotificationTone,
  SlideOverHeader,
  SlideOverSection,
  TopicBadge,
  useAttempt,
  useHotkey,
  useIsDialogOpen,
  useSnackbar,
} from '@/renderer/ui';
import { getAssistantTopicColor, listTopics } from '../assistantResults';
import { TopicTags } from '../TopicTags';
import styles from './AssistantResultDetails.module.css';
import { AssistantResultFeedback } from './AssistantResultFeedback';
import { AssistantResultNoteEditor } from './AssistantResultNoteEditor';
import { AssistantTranscript } from './AssistantTranscript';

/**
 * Taken from the store's own params, so what useResultDetails dispatches and what is drawn here
 * have to agree in type.
 */
type AssistantResultDetailsProps = SlideOverParams['assistantResultDetails'];

/** Nothing that was typed or is under way for one result is carried over to the next. */
export const AssistantResultDetails = (props: AssistantResultDetailsProps) => (
  <ResultDetails key={`${props.result.assistantId}/${props.result.id}`} {...props} />
);

function ResultDetails(props: AssistantResultDetailsProps) {
  const { result, agents } = props;
  const dispatch = useAppDispatch();
  const { canSeeAssistantTranscripts } = useCurrentUser();
  // The one isBusy covers all three actions: a topic change also disables the feedback and sets
  // the main button to loading.
  const { isBusy, toggleState, changeTopic, sendFeedback } = useResultActions(result);
  const isOpen = result.state === AssistantResultState.OPEN;
  // Off while a dialog is open, so that Escape meant for the dialog does not also close the panel
  // beneath it.
  useHotkey('esc', () => void dispatch(hideSlideover()), { enabled: !useIsDialogOpen() });

  // The feedback question depends on the result itself and not on a local flag: it goes once the
  // params bring a result that carries feedback.
  const footer = (
    <div className={styles.footer}>
      {!result.feedback && <AssistantResultFeedback isBusy={isBusy} onSend={sendFeedback} />}
      <Button buttonType={ButtonType.PRIMARY} loading={isBusy} onClick={toggleState}>
        {isOpen ? <Icons.Check size={16} /> : <Icons.EventOpen size={16} />}
        {t(isOpen ? k.callAssistants_result_markAsDone : k.callAssistants_result_markAsOpen)}
      </Button>
    </div>
  );
  // Facts are keyed by label and value together, so two answers with the same label but different
  // values stay apart. The AI section needs topics or key points, one of them is enough; the
  // transcript depends on the user's permission.
  return (
    <DetailPageLayout
      header={<SlideOverHeader headline={t(k.callAssistants_summary_details_header)} />}
      footer={footer}
    >
      <Caller {...props} />
      <div className={styles.sections}>
        <dl className={styles.facts}>
          <div>
            <dt>{t(k.callAssistants_summary_concern)}</dt>
            <dd className={styles.concern}>
              <TopicBadge color={getAssistantTopicColor(agents, result.primaryTopic)}>
                {result.primaryTopic}
              </TopicBadge>
              <TopicMenu agents={agents} onChoose={changeTopic} />
            </dd>
          </div>
          {result.results.map(({ label, value }) => (
            <div key={`${label}:${value}`}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        {(result.topics.length > 0 || result.keyPoints.length > 0) && (
          <SlideOverSection icon={<AiBadge />} headline={t(k.callAssistants_summary_ai_title)}>
            <TopicTags topics={result.topics} />
            <ul className={styles.keyPoints}>
              {result.keyPoints.map((point) => (
                <li key={point}>{point}</li>
              ))}
            </ul>
          </SlideOverSection>
        )}
        {canSeeAssistantTranscripts && <AssistantTranscript result={result} />}
        <AssistantResultNoteEditor result={result} />
      </div>
    </DetailPageLayout>
  );
}

/**
 * Holds the writes for one result. They go through run, which keeps the busy flag and reports the
 * outcome; what follows a success is up to each action.
 */
function useResultActions(result: AssistantResult) {
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const attempt = useAttempt();
  const [isBusy, setIsBusy] = useState(false);

  // Hands on what attempt resolves to as the sign of success. There is no finally here, so attempt
  // has to resolve after a failed write too, or isBusy would stay true.
  async function run(logMessage: string, write: () => Promise<unknown>) {
    setIsBusy(true);
    const isDone = await attempt(logMessage, write);
    setIsBusy(false);
    return isDone;
  }

  // Writes the opposite of the state in the params: OPEN becomes DONE, anything else becomes OPEN.
  // After a failure it stops before the message and leaves the panel open, so the user can press
  // again.
  async function toggleState() {
    const { OPEN, DONE } = AssistantResultState;
    const state = result.state === OPEN ? DONE : OPEN;
    if (
      !(await run(`Could not set AssistantResult state to ${state}`, () =>
        setAssistantResultState(result, state),
      ))
    )
      return;
    const text =
      state === DONE
        ? k.callAssistants_snackbar_resultMarkedAsDone
        : k.callAssistants_snackbar_resultMarkedAsOpen;
    showSnackbar(t(text), NotificationTone.SUCCESS);
    // The id says which result's panel is meant, because the user may have opened another one
    // while the write was under way.
    dispatch(hideSlideover(result.id));
  }

  // Goes straight to the feedback API, unlike the state and the topic, which are written through
  // functions of the store.
  async function sendFeedback(feedback: AssistantFeedback) {
    const isSent = await run('Could not set feedback for AssistantResult', () =>
      assistantFeedbackApi.sendFeedback(result.assistantId, result.id, feedback),
    );
    // The question just disappears.
    if (isSent) {
      showSnackbar(t(k.feedback_notification_successfullySentFeedback_message), NotificationTone.SUCCESS);
    }
    // The form needs the outcome: on false it keeps the typed comment for another try.
    return isSent;
  }

  return {
    isBusy,
    toggleState,
    // Neither shows a message nor closes the panel: the badge takes on the new topic when the
    // changed result arrives.
    changeTopic: (label: string) =>
      run(`Could not change primary topic for result with id ${result.id}`, () =>
        setAssistantResultPrimaryTopic(result, label),
      ),
    sendFeedback,
  };
}

/**
 * The contact and the number are drawn independently, so the number is there before the contact
 * has loaded. Only a number that is present and not anonymous can be clicked. A chat has an empty
 * source number and therefore gets the plain text.
 */
function Caller({ contactId, sourcePhoneNumber, localisedSourcePhoneNumber }: AssistantResultDetailsProps) {
  const dispatch = useAppDispatch();
  const { contact } = useContactById(contactId);
  // Hands the number to the omnibar dialog instead of starting a call here.
  const dial = (targetPhoneNumber: string) =>
    dispatch(
      showDialog({
        type: 'omnibar',
        params: { searchType: 'default', targetPhoneNumber, callStartingPoint: 'Wardell' },
      }),
    );
  return (
    <div className={styles.caller}>
      {contact && <ContactListItem contact={contact} />}
      {sourcePhoneNumber && !isAnonymousNumber(sourcePhoneNumber) ? (
        <PhoneNumberListItem phoneNumber={sourcePhoneNumber} onClick={dial} />
      ) : (
        <p className={styles.noNumber}>{localisedSourcePhoneNumber}</p>
      )}
    </div>
  );
}

/**
 * Several agents may know the same topic, yet each label is offered once. If one agent has Fault
 * in red and a later one in yellow, the menu holds a single yellow entry, the same colour the
 * result's badge gets. Without topics the trigger is disabled.
 */
function TopicMenu({ agents, onChoose }: { agents: AgentConfig[]; onChoose: (label: string) => void }) {
  const labels = [...new Set(listTopics(agents).map(({ label }) => label))];
  return (
    <Menu>
      <Menu.Trigger ariaLabel={t(k.callAssistants_summary_concern)} disabled={labels.length === 0}>
        <Icons.ContextMenuAlt size={16} />
      </Menu.Trigger>
      <Menu.List>
        {labels.map((label) => (
          <MenuItem key={label} onClick={() => onChoose(label)}>
            <TopicBadge color={getAssistantTopicColor(agents, label)}>{label}</TopicBadge>
          </MenuItem>
        ))}
      </Menu.List>
    </Menu>
  );
}
