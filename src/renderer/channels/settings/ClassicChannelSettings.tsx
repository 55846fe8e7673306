/*
 * Lets the user choose which phone to call from in a channel and which caller id that phone shows.
 * Picks and typed text live in the local state of one hook, which falls back to the channel's
 * selected phone and its caller id until something is picked. Saving sets the caller id on the
 * PBX, then remembers the phone for the channel, then stores the sender number for the channel,
 * and closes the panel if all went through. The caller id fields are controlled by that hook,
 * while syncing and adding phones run apart from the form.
 */
import { Fragment, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { isDialableInput, isShortNumber, localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { getWebAddress, restPath } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getAppBaseUrl } from '@/renderer/data';
import {
  type Channel,
  hideSlideover,
  isPhoneDisabled,
  type Phone,
  setChannelSenderNumber,
  setChannelSettingsPhoneId,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  usePhonesState,
} from '@/renderer/store';
import { useSelectedChannelPhone } from '@/renderer/telephony/react';
import {
  Button,
  ButtonSize,
  ButtonType,
  Divider,
  ExternalTextLink,
  Form,
  LinkStyle,
  RadioGroup,
  RadioGroupItem,
  SaveButtons,
  Select,
  SlideOverSection,
  TextInput,
  useHotkey,
  useRequest,
} from '@/renderer/ui';
import styles from './ChannelSettings.module.css';
import { ChannelSettingsLayout, IncomingNumbersSection } from './ChannelSettingsLayout';
import { PhoneUsedInChannelsBadge } from './PhoneUsedInChannelsBadge';
import { PreviousCallerIdBanner } from './PreviousCallerIdBanner';
import {
  buildCallerIdOptions,
  CUSTOM_CALLER_ID,
  getPhoneCallerId,
  type PhoneCallerIdOption,
  toCallerIdDigits,
  updatePhoneCallerId,
} from './phoneCallerIds';
import { usePhoneSync } from './usePhoneSync';

/** The caller id belongs to a phone, so the user picks the phone to call from, and then its caller id. */
export function ClassicChannelSettings({ channel }: { channel: Channel }) {
  const { phones } = usePhonesState();
  const { phone, pickPhone, callerIdChoice, save, isSaving, close } = useClassicChannelSettings(channel);
  const heading = t(k.global_channel_numberSelect_label);
  // On a button or a link, Enter presses that.
  useHotkey(
    'enter',
    ({ target }) => {
      // The selector exempts buttons with the radio role, so Enter on a phone's radio saves, while
      // on a link or another button it does just what that element does.
      if (!(target as Element).closest('a, button:not([role="radio"])')) void save();
    },
    { enableOnFormTags: ['radio'] },
  );

  const footer = <SaveButtons isSaving={isSaving} isCancelBusy={isSaving} onCancel={close} />;
  return (
    <Form className={styles.form} onSubmit={save}>
      <ChannelSettingsLayout channel={channel} headline={channel.getName()} footer={footer}>
        <PreviousCallerIdBanner channel={channel} />
        <SlideOverSection headline={heading}>
          <p className={styles.description}>
            {t(k.channelSettings_slideOver_outgoingnumber_description)}{' '}
            <ExternalTextLink to={getWebAddress('callerIdHelp')} linkStyle={LinkStyle.INLINE}>
              {heading}
            </ExternalTextLink>
          </p>
          <RadioGroup
            value={phone?.id ?? ''}
            onValueChange={pickPhone}
            ariaLabel={heading}
            className={styles.phones}
          >
            {phones.map((each) => (
              <Fragment key={each.id}>
                <div className={styles.phone}>
                  <RadioGroupItem value={each.id} label={each.name} disabled={isPhoneDisabled(each.state)} />
                  <PhoneUsedInChannelsBadge phone={each} currentChannel={channel} />
                </div>
                {each === phone && <CallerIdFields phone={phone} {...callerIdChoice} />}
                <Divider />
              </Fragment>
            ))}
          </RadioGroup>
          <PhoneActions />
        </SlideOverSection>
        <IncomingNumbersSection phoneNumbers={channel.phoneNumbers} />
      </ChannelSettingsLayout>
    </Form>
  );
}

/**
 * Holds the unsaved state of the form and derives what is shown from it on each render, so a
 * change to the stored phone still comes through as long as the user has picked nothing.
 */
function useClassicChannelSettings({ id: channelId }: Channel) {
  const dispatch = useAppDispatch();
  const user = useCurrentUser();
  const { phones } = usePhonesState();
  const { selectedChannelPhone } = useSelectedChannelPhone(channelId);
  const [run, isSaving] = useRequest(
    'Failed to update sender number',
    t(k.settingsPhonesDetail_callerId_error),
  );
  const [picked, setPicked] = useState<{ phoneId?: string; callerId?: string }>({});
  const [custom, setCustom] = useState<{ text: string; error?: string }>({ text: '' });
  // A picked phone that has since left the list no longer matches, and the channel's selected
  // phone takes its place. With neither, phone is undefined and save does nothing.
  const phone = phones.find(({ id }) => id === picked.phoneId) ?? selectedChannelPhone;
  const callerId = picked.callerId ?? getPhoneCallerId(phone);
  const close = () => dispatch(hideSlideover());

  async function save() {
    if (!phone || !callerId || isSaving) return;
    // CUSTOM_CALLER_ID is a marker in the select and not a number, so the typed text is taken in
    // its place.
    const value = callerId === CUSTOM_CALLER_ID ? custom.text : callerId;
    // The check covers listed values too, as the phone's present caller id can itself be short.
    // Such a value moves into the custom field with the error beside it, so the user can correct
    // it there.
    if (isShortNumber(toCallerIdDigits(value))) {
      setPicked({ ...picked, callerId: CUSTOM_CALLER_ID });
      return setCustom({ text: value, error: t(k.settingsphones_error_text) });
    }
    // The order matters: if updatePhoneCallerId throws, as it does for a phone that is not an
    // e-Extension, neither the phone choice nor the channel's number changes. If the last step
    // fails, the first two stay in effect.
    const isSaved = await run(async () => {
      await updatePhoneCallerId(user.id, phone, value);
      dispatch(setChannelSettingsPhoneId({ channelId, phoneId: phone.id }));
      await setChannelSenderNumber(
        user.masterSipId,
        channelId,
        user.webUserId,
        value,
        user.getPhoneNumberRegion(),
      );
    });
    if (isSaved) dispatch(hideSlideover(channelId));
  }

  const callerIdChoice = {
    callerId,
    custom,
    onPick: (value: string) => setPicked({ ...picked, callerId: value }),
    // Text that isDialableInput refuses is dropped, so the field keeps its former content.
    // Accepted text replaces the whole object, which also clears the error of the last save.
    onType: (text: string) => isDialableInput(text) && setCustom({ text }),
  };
  return {
    phone,
    // Replacing the object drops the picked caller id, so after a switch from phone A to phone B
    // the select shows B's own caller id and not the one meant for A.
    pickPhone: (phoneId: string) => setPicked({ phoneId }),
    callerIdChoice,
    save,
    isSaving,
    close,
  };
}

type CallerIdFieldsProps = {
  phone: Phone;
  callerId: string | undefined;
  custom: { text: string; error?: string };
  onPick: (callerId: string) => void;
  onType: (text: string) => void;
};

function CallerIdFields({ phone, callerId, custom, onPick, onType }: CallerIdFieldsProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const { channels, phoneNumberLabels } = useAccountState();
  const options = buildCallerIdOptions(channels, phoneNumberLabels, phone);
  // The phone's present caller id is among the options even if no channel has that number. A phone
  // without a caller id matches nothing, which leaves the trigger to its placeholder.
  const selected = options.find(({ value }) => value === callerId);
  const describe = ({ value, optionalLabel }: PhoneCallerIdOption) =>
    localizePhoneNumber(value, region) + (optionalLabel ? ` (${optionalLabel})` : '');

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the radio group around would take the arrow keys.
    <div
      className={styles.phoneFields}
      onKeyDown={(event) => event.key.startsWith('Arrow') && event.stopPropagation()}
    >
      <Select value={callerId ?? null} onChange={onPick}>
        <Select.Trigger
          label={t(k.settingsPhonesDetail_senderNumber_input_label)}
          placeholder={t(k.searchDialog_senderNumberSelect_placeholder)}
        >
          {selected && describe(selected)}
        </Select.Trigger>
        <Select.List>
          {options.map((option) => (
            <Select.List.Item key={option.value} value={option.value}>
              {describe(option)}
            </Select.List.Item>
          ))}
        </Select.List>
      </Select>
      {callerId === CUSTOM_CALLER_ID && (
        <TextInput
          type="tel"
          label={t(k.settingsPhonesDetail_changeCallerIdManually_input_description)}
          placeholder={t(k.settingsPhonesDetail_changeCallerIdManually_input_placeholder)}
          value={custom.text}
          errorMessage={custom.error}
          onChange={onType}
        />
      )}
    </div>
  );
}

function PhoneActions() {
  const { webUserId } = useCurrentUser();
  const [sync, isSyncing] = usePhoneSync();
  const quiet = { buttonType: ButtonType.QUIET, buttonSize: ButtonSize.SMALL };
  const addPhone = () =>
    PlatformBridge.openInBrowser(getAppBaseUrl() + restPath`/routing/dialog/add-device/${webUserId}`);

  return (
    <div className={styles.phoneActions}>
      <Button {...quiet} loading={isSyncing} onClick={sync}>
        <Icons.Refresh />
        {t(k.channelSettings_slideOver_button_updatePhones)}
      </Button>
      <Button {...quiet} onClick={addPhone}>
        <Icons.Add />
        {t(k.channelSettings_slideOver_button_addPhones)}
      </Button>
    </div>
  );
}
