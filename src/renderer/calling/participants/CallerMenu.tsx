/*
 * Draws a party's name or number as the trigger of a menu. Whether the participant has a contact
 * decides everything: the text, the icon and which of two lists opens. With a contact the list
 * leads to its profile, favourites and CRM page; without one it offers to copy the number and,
 * where that is possible, to save it.
 */
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { FavoriteStar } from '@/renderer/contacts/favorites/FavoriteStar';
import { useFavorite } from '@/renderer/contacts/favorites/useFavorite';
import { isWebAddress } from '@/renderer/contacts/webAddresses';
import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { formatParticipantNumber, hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { showDialog, showSlideover, useAppDispatch, useAppSelector, useCurrentUser } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import { copyToClipboard, Menu } from '@/renderer/ui';
import styles from './CallerMenu.module.css';
import { useContactCreation } from './useContactCreation';

const { Item, LinkItem, Divider } = Menu.List;

type CallerMenuProps = {
  call: CallView;
  participant: CallParticipantView;
  /**
   * May be empty, which leaves out the second line of the trigger.
   */
  subheadline: string;
  /**
   * Told when the menu opens and closes, so that the card can keep the timer's tooltip shut
   * meanwhile.
   */
  setIsPopoverOpen: (isOpen: boolean) => void;
};

/** The name of a party, which opens what can be done with their number or contact. */
export function CallerMenu({ call, participant, subheadline, setIsPopoverOpen }: CallerMenuProps) {
  // Needed only for a party without a contact, whose number is formatted for the user's region.
  const region = useCurrentUser().getPhoneNumberRegion();
  const { contact } = participant;
  return (
    <Menu onOpenChange={setIsPopoverOpen}>
      {/* The text inside is the name. */}
      <Menu.Trigger ariaLabel="" className={styles.trigger}>
        <span className={styles.name}>
          <span className={styles.text}>
            {contact ? getContactDisplayName(contact).title : formatParticipantNumber(participant, region)}
          </span>
          {contact ? <SolidIcons.Expand size={16} /> : <Icons.AddContact size={20} />}
        </span>
        {subheadline && <span className={styles.subheadline}>{subheadline}</span>}
      </Menu.Trigger>
      <Menu.List align="center">
        {contact ? (
          <ContactEntries contact={contact} phoneNumber={participant.phoneNumber} />
        ) : (
          <NumberEntries call={call} participant={participant} />
        )}
      </Menu.List>
    </Menu>
  );
}

/**
 * Copies the number as the participant carries it, not in the formatted form that the trigger may
 * show.
 */
const CopyNumber = ({ phoneNumber }: { phoneNumber: string }) => (
  <Item animate onClick={() => copyToClipboard(phoneNumber)}>
    <Icons.Copy />
    {t(k.call_contextButton_copyNumber_label)}
  </Item>
);

/**
 * A component of its own, as `useFavorite` needs a contact and hooks can't be called
 * conditionally. It is mounted only when there is one.
 */
function ContactEntries({ contact, phoneNumber }: { contact: ContactRecord; phoneNumber: string }) {
  const dispatch = useAppDispatch();
  const supportedIntegrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const { isFavorite, toggle } = useFavorite(contact, 'Call Header');
  // The CRM link depends on `contactUrl` being a web address. The divider comes and goes with it,
  // so that the list never ends in a bare line.
  return (
    <>
      <CopyNumber phoneNumber={phoneNumber} />
      <Item onClick={() => dispatch(showSlideover({ type: 'contactDetail', params: { contact } }))}>
        <Icons.Contact />
        {t(k.call_contextButton_openProfile_label)}
      </Item>
      <Item onClick={toggle}>
        <FavoriteStar isFilled={isFavorite} />
        {t(
          isFavorite
            ? k.call_contextButton_unfavoriteContact_label
            : k.call_contextButton_favoriteContact_label,
        )}
      </Item>
      {isWebAddress(contact.contactUrl) && (
        <>
          <Divider />
          <LinkItem to={contact.contactUrl}>
            {t(
              k.global_contextButton_openCRM_label,
              getIntegrationDisplayName(contact.source, supportedIntegrations),
            )}
          </LinkItem>
        </>
      )}
    </>
  );
}

/**
 * What can be done with a number that belongs to no contact. `useContactCreation` decides by the
 * call whether saving is offered; if it returns nothing, copying is the only entry.
 */
function NumberEntries({ call, participant }: Pick<CallerMenuProps, 'call' | 'participant'>) {
  const dispatch = useAppDispatch();
  const createContact = useContactCreation(call);
  const { phoneNumber } = participant;
  // Either the entry or a falsy value, so it also serves below as the test for whether contacts
  // can be created.
  const create = createContact && (
    <Item onClick={() => createContact(participant, 'Call Header')}>
      <Icons.AddContact />
      {t(k.global_button_createContact_label)}
    </Item>
  );
  // With an anonymous number there is nothing to copy or to add to an existing contact, so
  // creating one stands alone. Where creation isn't offered, the list goes on to the copy entry
  // and isn't left empty.
  if (create && hasAnonymousNumber(participant)) return create;
  return (
    <>
      <CopyNumber phoneNumber={phoneNumber} />
      {create}
      {create && (
        <Item onClick={() => dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } }))}>
          <Icons.Add />
          {t(k.global_button_addToContact_label)}
        </Item>
      )}
    </>
  );
}
