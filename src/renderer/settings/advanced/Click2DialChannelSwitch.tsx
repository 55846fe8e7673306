/*
 * Lets the user fix the sender for Click2Dial calls, or leave it open. The stored setting is
 * checked against the current phones and channels, then passed to one of two selects, chosen by
 * the hasZelPbx flag. Both selects propose a sender while none is stored and share SenderSwitch,
 * which turns the setting on and off. Null in the store means that no sender is fixed.
 */
import { type ReactNode, useState } from 'react';
import { k, t } from '@/i18n';
import {
  ClassicCallerIdLabel,
  ClassicCallerIdOptionList,
} from '@/renderer/calling/omnibar/senders/ClassicCallerIdSelect';
import { useSenderPhoneOptions } from '@/renderer/calling/omnibar/senders/useSenderPhoneOptions';
import { useZelSenderNumberChoice } from '@/renderer/calling/omnibar/senders/useZelSenderNumberChoice';
import { ZelSenderNumberSelect } from '@/renderer/calling/omnibar/senders/ZelSenderNumberSelect';
import { PERSONAL_CHANNEL_ROUTE_ID } from '@/renderer/core/paths';
import {
  type Click2DialSettings,
  isPersonalChannel,
  setClick2DialSettings,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  usePhonesState,
  useSettingsState,
} from '@/renderer/store';
import { FeatureFlagGate, Select, Switch } from '@/renderer/ui';
import { validateClick2DialSettings } from '../validateClick2DialSettings';
import styles from './Click2DialChannelSwitch.module.css';

/** The fixed sender of Click2Dial calls. It is written only when the user acts, never by showing it. */
export function Click2DialChannelSwitch() {
  const { phones } = usePhonesState();
  const { channels } = useAccountState();
  // A stored sender that doesn't pass validation becomes null here, so the switch shows as off.
  // The store itself isn't touched.
  const valid = validateClick2DialSettings(phones, channels, useSettingsState().click2DialSettings);
  // The setting may hold the route id of the personal channel in place of the channel's own id.
  // The options below are compared by channelId, so the real id is put in for the comparison.
  // Without a personal channel the setting stays as it is.
  const personalId = valid?.channelId === PERSONAL_CHANNEL_ROUTE_ID && channels.find(isPersonalChannel)?.id;
  const stored = valid && personalId ? { ...valid, channelId: personalId } : valid;
  return (
    <FeatureFlagGate flag="hasZelPbx" activeFlagChildren={<Click2DialZelCallerIdSelect stored={stored} />}>
      <Click2DialClassicCallerIdSelect stored={stored} />
    </FeatureFlagGate>
  );
}

type SelectProps = { stored: Click2DialSettings | null };

function Click2DialZelCallerIdSelect({ stored }: SelectProps) {
  const dispatch = useAppDispatch();
  const { channels } = useAccountState();
  const { webUserId } = useCurrentUser();
  const [choice, setChoice, options] = useZelSenderNumberChoice(stored);
  const storedNumber = stored && 'phoneNumber' in stored && stored.phoneNumber;
  // Once a sender is stored, the proposal no longer counts. If the stored one isn't among the
  // options, nothing is shown as selected, though the switch stays on; falling back to the
  // proposal would show a sender that isn't in use.
  const shown = stored
    ? options.find(
        ({ channelId, phoneNumber }) => channelId === stored.channelId && phoneNumber === storedNumber,
      )
    : choice;

  // Serves two callers: the select passes the option picked, the switch passes nothing and so
  // stores the proposal. With neither, it returns without a dispatch.
  function store(option = choice) {
    if (!option) return;
    setChoice(option);
    dispatch(setClick2DialSettings({ channelId: option.channelId, phoneNumber: option.phoneNumber }));
  }

  return (
    <SenderSwitch isStored={stored !== null} storeShown={() => store()}>
      {(disabled) => (
        <ZelSenderNumberSelect
          selectedOption={shown}
          options={options}
          setOption={store}
          channels={channels}
          webUserId={webUserId}
          disabled={disabled}
          isField
        />
      )}
    </SenderSwitch>
  );
}

function Click2DialClassicCallerIdSelect({ stored }: SelectProps) {
  const dispatch = useAppDispatch();
  const { senderNumberOptions, selectedPhoneOption, setSelectedPhoneOption } = useSenderPhoneOptions();
  // The options come in groups for the list; looking one up needs them flat.
  const options = senderNumberOptions.flatMap((group) => group.options);
  // The settings type has variants with a phoneId and with a phoneNumber. For one without a
  // phoneId this is null or false, which no option's id equals.
  const storedPhoneId = stored && 'phoneId' in stored && stored.phoneId;
  const shown = stored
    ? options.find(({ channelId, phoneId }) => channelId === stored.channelId && phoneId === storedPhoneId)
    : selectedPhoneOption;

  // The select reports an option's id, which is turned back into channelId and phoneId for the
  // store. An unknown or undefined id changes nothing.
  function store(optionId: string | undefined) {
    const option = options.find(({ id }) => id === optionId);
    if (!option) return;
    setSelectedPhoneOption(option);
    dispatch(setClick2DialSettings({ channelId: option.channelId, phoneId: option.phoneId }));
  }

  return (
    <SenderSwitch isStored={stored !== null} storeShown={() => store(shown?.id)}>
      {(disabled) => (
        <Select value={shown?.id ?? null} onChange={store} disabled={disabled}>
          <ClassicCallerIdLabel selectedOption={shown ?? null} />
          <ClassicCallerIdOptionList senderNumberOptions={senderNumberOptions} />
        </Select>
      )}
    </SenderSwitch>
  );
}

type SenderSwitchProps = {
  isStored: boolean;
  /**
   * Called when the switch is turned on. It may store nothing if there is no sender to propose.
   */
  storeShown: () => void;
  /**
   * Gets true while the switch is off: the select then stays visible but disabled.
   */
  children: (disabled: boolean) => ReactNode;
};

function SenderSwitch({ isStored, storeShown, children }: SenderSwitchProps) {
  const dispatch = useAppDispatch();
  // With nothing to propose, the switch stays on until the user has chosen a sender.
  const [awaitsChoice, setAwaitsChoice] = useState(false);
  // Setting state during rendering makes React render again at once, and the condition is false by
  // then, so it can't loop. If the flag stayed set, the switch would remain on after the setting
  // was cleared from elsewhere.
  if (isStored && awaitsChoice) setAwaitsChoice(false);
  const isOn = isStored || awaitsChoice;

  function change(turnsOn: boolean) {
    // With a proposal, turning on sets the flag, stores the sender, and isStored takes over.
    // Without one, the flag alone holds the switch on and the select enabled. Turning off has to
    // clear both, or either would keep it on.
    setAwaitsChoice(turnsOn);
    if (turnsOn) storeShown();
    else dispatch(setClick2DialSettings(null));
  }

  return (
    <>
      <Switch
        label={t(k.settingsAdvanced_click2dial_switch_label)}
        subline={t(k.settingsAdvanced_click2dial_switch_subline)}
        checked={isOn}
        onChange={change}
      />
      <div className={styles.select}>{children(!isOn)}</div>
    </>
  );
}
