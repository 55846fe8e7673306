import { k, t } from '@/i18n';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { useCurrentUser } from '@/renderer/store';
import {
  getPresenceStatusLabel,
  PresenceStatusLabel,
  ProfileBlock,
  type SearchHighlight,
  SearchHighlightText,
} from '@/renderer/ui';
import { useTeamContactStatus, useTeamWebuser } from '../colleagueStatus';

type ContactProfileProps = {
  contact: ContactRecord;
  avatarSize?: 'small' | 'xsmall';
  /** For a contact that has nothing to be called by. */
  fallbackTitle?: string;
  /** The hits of a search in the name. */
  highlight?: SearchHighlight;
  /** Whether a colleague's presence, in words, takes the place of the subtitle. */
  showsStatusLabel?: boolean;
};

/** Picture, name and subtitle of a contact in a row; for a colleague also presence and status note. */
export function ContactProfile({
  contact,
  avatarSize = 'xsmall',
  fallbackTitle = t(k.global_text_contactUnknown),
  highlight,
  showsStatusLabel = true,
}: ContactProfileProps) {
  const { contactNameFormat } = useCurrentUser();
  const webuser = useTeamWebuser(contact);
  const status = useTeamContactStatus(contact);
  const name = getContactDisplayName(contact);
  const title = name.title || fallbackTitle;
  // The CRMs mark the name with the first name first.
  const isMarked = highlight && contactNameFormat !== 'LAST_NAME_FIRST_NAME';
  const statusWord = status && getPresenceStatusLabel(status);
  return (
    <>
      <ProfileBlock
        title={isMarked ? <SearchHighlightText text={title} searchHighlight={highlight} /> : title}
        avatarTitle={title}
        subTitle={showsStatusLabel && statusWord ? <PresenceStatusLabel status={status} /> : name.subTitle}
        statusNote={webuser?.statusNote}
        avatar={{ type: getContactAvatarType(contact), src: contact.avatarUrl, status, size: avatarSize }}
      />
      {!showsStatusLabel && statusWord && <span className="sr-only">{statusWord}</span>}
    </>
  );
}
