/*
 * Lays out a contact's details: profile, call and favorite buttons, the ways to reach it, links to
 * its threads in the channels, and an embedded view fed with its numbers. Each part receives the
 * same contact object and takes what else it needs from the store through hooks. Whether the
 * contact is a colleague changes the subtitle of the profile and the channels that are linked.
 */
import { useMemo } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getEntityTypeLabel } from '@/renderer/core/crm/getEntityTypeLabel';
import { routePaths } from '@/renderer/core/paths';
import { isPersonalChannel, isSharedChannel, useAppSelector } from '@/renderer/store';
import {
  ChannelIcon,
  CopyContextMenu,
  copyToClipboard,
  EmbeddedView,
  IconButton,
  InfoListItem,
  InternalLink,
  PresenceStatusLabel,
  ProfileBlock,
  SlideOverSection,
  TestAccountOnlyFieldset,
} from '@/renderer/ui';
import { useTeamContactStatus, useTeamWebuser } from '../colleagueStatus';
import { FavoriteStar } from '../favorites/FavoriteStar';
import { useFavorite } from '../favorites/useFavorite';
import { ContactCallButton } from '../rows/ContactCallButton';
import styles from './ContactDetail.module.css';
import { ContactInfoTable } from './ContactInfoTable';

type ContactProps = { contact: ContactRecord };

export function ContactDetailContent({ contact }: ContactProps) {
  // Keeps the same array between renders as long as the contact object is the same, so the
  // embedded view does not get a new list each time.
  const numbers = useMemo(() => contact.phoneNumbers.map(({ e164 }) => e164), [contact]);
  return (
    <div className={styles.content}>
      <Profile contact={contact} />
      <div className={styles.actions}>
        <ContactCallButton contact={contact} startingPoint="Contacts" />
        <FavoriteButton contact={contact} />
      </div>
      <ContactInfoTable contact={contact} />
      <ThreadLinks contact={contact} />
      <EmbeddedView name="contactSmallTalk" props={{ numbers, contactId: contact.id }} />
      <TestAccountOnlyFieldset>
        <ul>
          <InfoListItem title="Type" content={contact.type ?? ''} />
          <InfoListItem title="ID" content={contact.id} />
          {contact.relatesTo.map(({ type, id }) => (
            <InfoListItem key={`${type} ${id}`} title={getEntityTypeLabel(type)} content={id} />
          ))}
        </ul>
      </TestAccountOnlyFieldset>
    </div>
  );
}

function Profile({ contact }: ContactProps) {
  const { title, subTitle } = getContactDisplayName(contact);
  // For a contact that is not a colleague both hooks look up an undefined id. They are called all
  // the same, since hooks must not depend on a condition.
  const webuser = useTeamWebuser(contact);
  const status = useTeamContactStatus(contact);
  // Without a subtitle there is nothing to copy, so no menu is put around it.
  const copyableSubTitle = subTitle && (
    <CopyContextMenu copyOnClick={() => copyToClipboard(subTitle)}>{subTitle}</CopyContextMenu>
  );
  // A colleague's status takes the place of the subtitle; as long as no status is known, that line
  // stays empty and does not fall back to the subtitle.
  return (
    <ProfileBlock
      direction="vertical"
      size="large"
      title={title}
      subTitle={contact.isTeam ? status && <PresenceStatusLabel status={status} /> : copyableSubTitle}
      avatar={{ type: getContactAvatarType(contact), src: contact.avatarUrl, status, size: 'medium' }}
      statusNote={webuser?.statusNote}
    />
  );
}

/**
 * The reasons why a contact cannot become a favorite, each with the text that the disabled button
 * shows.
 */
const obstacleTexts = {
  noNumber: k.contactDetail_favoriteButton_contactWithoutNumber_tooltip,
  limit: k.contactDetail_favoriteButton_tooManyFavorites_tooltip,
};

function FavoriteButton({ contact }: ContactProps) {
  // `toggle` may be undefined, and then the button is disabled. The obstacle, if there is one,
  // replaces the action in the label, and the tooltip is kept on the disabled button so that the
  // reason can still be read.
  const { isFavorite, obstacle, toggle } = useFavorite(contact, 'Contact Detail');
  const action = isFavorite
    ? k.contactDetail_favoriteButton_removeFavorite_ariaLabel
    : k.contactDetail_favoriteButton_addFavorite_ariaLabel;
  return (
    <IconButton
      icon={obstacle ? <SolidIcons.Favorite /> : <FavoriteStar isFilled={isFavorite} />}
      ariaLabel={t(obstacle ? obstacleTexts[obstacle] : action)}
      disabled={!toggle}
      showTooltipOnDisabled
      onClick={toggle}
    />
  );
}

/** Calls with colleagues are kept in the personal channel only. */
function ThreadLinks({ contact }: ContactProps) {
  const channels = useAppSelector((state) => state.account.channels);
  // `slice` yields an empty list when there is no personal channel, where picking the first entry
  // would put undefined among the links. With one personal and two shared channels, a colleague
  // gets one link and any other contact three, the personal one first.
  const listed = [
    ...channels.filter(isPersonalChannel).slice(0, 1),
    ...(contact.isTeam ? [] : channels.filter(isSharedChannel)),
  ];
  return (
    <SlideOverSection headline={t(k.contactDetail_title_channels)}>
      <ul className={styles.links}>
        {listed.map((channel) => (
          <li key={channel.id}>
            <InternalLink
              to={routePaths.contactThread(channel.id, contact.id)}
              options={{ state: { from: 'contactDetail' } }}
              autoHideSlideOver="where-it-covers"
              icon={<ChannelIcon icon={channel.getIcon()} hasBackground={false} />}
              label={channel.getName()}
            />
          </li>
        ))}
      </ul>
    </SlideOverSection>
  );
}
