/*
 * Draws one assistant result as a button with caller, main topic, date, number, matching contact
 * and all topics. The result, its colour and whether it is current come from the parent, which
 * also handles the click; the row itself looks up the contact and the user, whose locale and phone
 * region shape the date and number.
 */
import { k, t } from '@/i18n';
import { ContactProfile } from '@/renderer/contacts/rows/ContactProfile';
import { useContactById } from '@/renderer/contacts/useContactById';
import { getDateTimeFormat } from '@/renderer/core/formats/getDateTimeFormat';
import type { AssistantResult, AssistantTopicColor } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { TopicBadge } from '@/renderer/ui';
import styles from './AssistantView.module.css';
import { formatCallerNumber, getSourceNumber } from './assistantResults';
import { TopicTags } from './TopicTags';

/**
 * Without "as const" the values would widen to string, which Intl's option types don't accept.
 */
const DATE_FORMAT = {
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
} as const;

type AssistantResultRowProps = {
  result: AssistantResult;
  /**
   * Undefined when no contact is known for the result; the column then shows a dash.
   */
  contactId: string | undefined;
  color: AssistantTopicColor;
  /**
   * When false, aria-current is left out altogether instead of being written as "false".
   */
  isCurrent: boolean;
  onClick: () => void;
};

export function AssistantResultRow({
  result,
  contactId,
  color,
  isCurrent,
  onClick,
}: AssistantResultRowProps) {
  const user = useCurrentUser();
  // Called without an id too, because a hook must run on every render.
  const { contact } = useContactById(contactId);
  return (
    <button
      type="button"
      data-assistant-result={result.id}
      aria-current={isCurrent || undefined}
      className={styles.row}
      onClick={onClick}
    >
      <div className={styles.columns}>
        <strong>{result.participantInfo.name || t(k.global_unknown)}</strong>
        <span>
          <TopicBadge color={color}>{result.primaryTopic}</TopicBadge>
        </span>
        <span className={styles.date}>
          {getDateTimeFormat(user.getLocale(), DATE_FORMAT).format(result.createdAt)}
        </span>
        <span>{formatCallerNumber(getSourceNumber(result), user.getPhoneNumberRegion())}</span>
        <div>{contact ? <ContactProfile contact={contact} showsStatusLabel={false} /> : '-'}</div>
      </div>
      <TopicTags topics={result.topics} />
    </button>
  );
}
