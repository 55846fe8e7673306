/*
 * Builds the entries of a context menu for a call partner. A known contact gets copying, the
 * detail view and the favourite switch; a bare number gets creating a contact, adding to an
 * existing one and the blocklist. The exported component only picks the branch and normalizes the
 * number, and the entries then work through store actions, the clipboard and the favourite and
 * blocklist hooks.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { setCurrentSlideover, showDialog, useAppDispatch } from '@/renderer/store';
import { copyToClipboard, MenuItem, Spinner } from '@/renderer/ui';
import { FavoriteStar } from '../favorites/FavoriteStar';
import { useFavorite } from '../favorites/useFavorite';
import { startContactCreation } from '../startContactCreation';
import { useBlocklist } from './useBlocklist';

type ContactContextMenuItemsProps = {
  contact?: ContactRecord | null;
  phoneNumber?: string | null;
  /** The menu's place, for analytics. */
  favoritesStartingPoint: string;
  contactCreationStartingPoint: string;
};

/** What a menu offers for a call partner: for the contact when there is one, else for the bare number. */
export function ContactContextMenuItems({
  contact,
  phoneNumber,
  favoritesStartingPoint,
  contactCreationStartingPoint,
}: ContactContextMenuItemsProps) {
  // A missing number becomes an empty string, which both branches treat as "no number". Each
  // branch gets the starting point for the one action it tracks: favourites for a contact,
  // creation for a number.
  return contact ? (
    <ContactItems contact={contact} phoneNumber={phoneNumber ?? ''} startingPoint={favoritesStartingPoint} />
  ) : (
    <NumberItems phoneNumber={phoneNumber ?? ''} startingPoint={contactCreationStartingPoint} />
  );
}

type ItemsProps = { phoneNumber: string; startingPoint: string };

function ContactItems({ contact, phoneNumber, startingPoint }: ItemsProps & { contact: ContactRecord }) {
  const dispatch = useAppDispatch();
  // `toggle` can be missing, and then the favourite entry is left out altogether.
  const { isFavorite, toggle } = useFavorite(contact, startingPoint);
  return (
    <>
      <CopyItem label={t(k.call_contextButton_copyName_label)} text={getContactDisplayName(contact).title} />
      {phoneNumber && <CopyItem label={t(k.call_contextButton_copyNumber_label)} text={phoneNumber} />}
      <MenuItem onClick={() => dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }))}>
        <Icons.Contact />
        {t(k.contactDialog_header_contactButton_menu_showContactDetail_label)}
      </MenuItem>
      {toggle && (
        <MenuItem onClick={toggle}>
          <FavoriteStar isFilled={isFavorite} />
          {t(
            isFavorite
              ? k.contactDetail_favoriteButton_removeFavorite_ariaLabel
              : k.contactDetail_favoriteButton_addFavorite_ariaLabel,
          )}
        </MenuItem>
      )}
    </>
  );
}

function NumberItems({ phoneNumber, startingPoint }: ItemsProps) {
  const dispatch = useAppDispatch();
  // Kept in a variable because it is either the whole menu or one entry in the middle of it.
  const create = (
    <MenuItem onClick={() => dispatch(startContactCreation(startingPoint, phoneNumber))}>
      <Icons.AddContact />
      {t(k.global_button_createContact_label)}
    </MenuItem>
  );
  // Without a usable number there is nothing to copy, add or block, so only creating a contact
  // remains.
  if (!phoneNumber || isAnonymousNumber(phoneNumber)) return create;
  return (
    <>
      <CopyItem label={t(k.call_contextButton_copyNumber_label)} text={phoneNumber} />
      {create}
      <MenuItem onClick={() => dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } }))}>
        <Icons.Add />
        {t(k.global_button_addToContact_label)}
      </MenuItem>
      <BlocklistMenuItem phoneNumber={phoneNumber} />
    </>
  );
}

/**
 * Copies `text` just as it was passed in; the number is not put into a local format first.
 */
const CopyItem = ({ label, text }: { label: string; text: string }) => (
  <MenuItem animate onClick={() => copyToClipboard(text)}>
    <Icons.Copy />
    {label}
  </MenuItem>
);

/**
 * A component of its own so that `useBlocklist` runs only when the entry is shown. Called in
 * NumberItems, the hook would have to stand above the early return and would load the blocklist
 * for anonymous numbers too.
 */
function BlocklistMenuItem({ phoneNumber }: { phoneNumber: string }) {
  const { isBlocked, isChanging, toggle } = useBlocklist(phoneNumber);
  // `isBlocked` already includes changes still on their way, so the label turns over at the click
  // while the spinner shows that the request is pending. The entry stays clickable meanwhile, and
  // another click queues the opposite change.
  return (
    <MenuItem onClick={toggle}>
      {isChanging ? <Spinner size="small" /> : <Icons.Blocklist />}
      {t(
        isBlocked
          ? k.contactDialogHeader_blocklist_removeButton_label
          : k.contactDialogHeader_blocklist_addButton_label,
      )}
    </MenuItem>
  );
}
