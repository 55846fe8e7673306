/*
 * Turns a search result into a flat list of actions for the detail pane. A bare number can be
 * saved as a new contact or added to one; a contact gets its numbers to dial, the favorite switch
 * and its details. Both end with one entry per channel. The functions hold no state: limits and
 * permissions come from the context, and each action's run closes over its number, contact or
 * channel and calls the matching callback.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { FoundPhoneNumber, ResultField } from '@/renderer/contacts/search/searchResults';
import { localizeContactNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getPhoneNumberLabelText } from '@/renderer/core/numbers/phoneNumberLabels';
import { type Channel, type Favorite, isFavorite, MAX_FAVORITES } from '@/renderer/store';
import { ChannelIcon } from '@/renderer/ui';
import type { CallTrigger } from '../useOmnibarDial';

/** One thing that the detail pane offers, by mouse and by keyboard. */
export type DetailAction = {
  /**
   * Identifies the action and is never shown. It has to be unique within the list, because the
   * pane uses it as React key and to find the selected row.
   */
  label: string;
  section: 'numbers' | 'manage' | 'showIn';
  icon?: ReactNode;
  /** What kind of number it is. */
  numberLabel?: string;
  text: string;
  ariaLabel?: string;
  /** Why it can't be done now. */
  refusal?: string;
  /**
   * May be set without a refusal; the entry is then disabled without a tooltip that explains it.
   */
  isDisabled?: boolean;
  run: (trigger: CallTrigger) => void;
};

/**
 * The effects of the actions, passed in so that the list can be built without the store or the
 * router.
 */
export type DetailCallbacks = {
  onDial: (number: string, contact: ContactRecord, trigger: CallTrigger) => void;
  onCreateContact: (number?: string) => void;
  onAddToContact: (number: string) => void;
  onOpenContactDetail: (contact: ContactRecord) => void;
  onNavigateToChannel: (channelId: string, contactId?: string) => void;
  onToggleFavorite: (contact: ContactRecord) => void;
};

type Context = {
  channels: readonly Channel[];
  favorites: readonly Favorite[];
  phoneNumberRegion: string;
  canCreateContact: boolean;
  /**
   * Asked for each number, so one number of a contact can be blocked while the others can still be
   * dialed.
   */
  isDialBlocked: (number: string) => boolean;
  callbacks: DetailCallbacks;
};

/** All actions of a result, in the order in which the pane shows them. */
export function buildOmnibarDetailActions(field: ResultField, context: Context): DetailAction[] {
  if (field.type === 'number') return [...numberActions(field.data, context), ...channelActions(context)];
  const { contact, displayNumber, otherNumbers } = field.data;
  // Without a display number the contact counts as having none: the other numbers are left out,
  // and so is the favorite switch. With a display number and two others, the list starts with
  // number-0, number-1 and number-2, followed by the switch.
  const numbers = displayNumber ? [displayNumber, ...otherNumbers] : [];
  return [
    ...numbers.map((number, index) => dialAction(number, index, contact, context)),
    ...(numbers.length > 0 ? [favoriteAction(contact, context)] : []),
    {
      label: 'contactDetails',
      section: 'showIn',
      icon: <Icons.Contact size={16} />,
      text: t(k.contactDetail_title),
      run: () => context.callbacks.onOpenContactDetail(contact),
    },
    ...channelActions(context, contact.id),
  ];
}

function dialAction(
  number: FoundPhoneNumber,
  index: number,
  contact: ContactRecord,
  { phoneNumberRegion, isDialBlocked, callbacks }: Context,
): DetailAction {
  const { label, type, e164 } = number;
  const labelText = getPhoneNumberLabelText(label, type);
  // The localized text is only for reading. The block check and the dialing both use the E.164
  // form.
  const text = localizeContactNumber(number, phoneNumberRegion);
  return {
    // Many a CRM holds one number as two, such as office and mobile.
    label: `number-${index}`,
    section: 'numbers',
    numberLabel: label === null ? undefined : labelText,
    text,
    ariaLabel: t(k.global_callButton_tooltip_label, labelText, text),
    isDisabled: isDialBlocked(e164),
    run: (trigger) => callbacks.onDial(e164, contact, trigger),
  };
}

function favoriteAction(contact: ContactRecord, { favorites, callbacks }: Context): DetailAction {
  const isOne = isFavorite(favorites, contact.source, contact.id);
  // A full list refuses only additions. At MAX_FAVORITES a contact that is already a favorite can
  // still be removed, which makes room again.
  const isFull = !isOne && favorites.length >= MAX_FAVORITES;
  return {
    label: 'toggleFavorite',
    section: 'manage',
    icon: isOne ? <SolidIcons.Favorite size={16} data-favorite /> : <Icons.Favorite size={16} />,
    text: t(isOne ? k.omnibar_detail_action_favorite_remove : k.omnibar_detail_action_favorite_add),
    refusal: isFull ? t(k.contactDetail_favoriteButton_tooManyFavorites_tooltip) : undefined,
    isDisabled: isFull,
    run: () => callbacks.onToggleFavorite(contact),
  };
}

/**
 * Without the right to create contacts both entries stay visible but disabled, so the pane keeps
 * its layout.
 */
const numberActions = (number: string, { canCreateContact, callbacks }: Context): DetailAction[] => [
  {
    label: 'create',
    section: 'manage',
    icon: <Icons.AddContact size={16} />,
    text: t(k.global_button_createContact_label),
    isDisabled: !canCreateContact,
    run: () => callbacks.onCreateContact(number),
  },
  {
    label: 'addTo',
    section: 'manage',
    icon: <Icons.Add size={16} />,
    text: t(k.global_button_addToContact_label),
    isDisabled: !canCreateContact,
    run: () => callbacks.onAddToContact(number),
  },
];

/**
 * With a contact id the entry leads to that contact within the channel. For a bare number the id
 * is undefined and the entry leads to the channel itself.
 */
const channelActions = ({ channels, callbacks }: Context, contactId?: string): DetailAction[] =>
  channels.map(({ id, getIcon, getName }) => ({
    label: `channel-${id}`,
    section: 'showIn',
    icon: <ChannelIcon icon={getIcon()} hasBackground={false} />,
    text: getName(),
    ariaLabel: t(k.omnibar_a11y_open_in_channel_label, getName()),
    run: () => callbacks.onNavigateToChannel(id, contactId),
  }));
