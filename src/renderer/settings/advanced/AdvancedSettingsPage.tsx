/*
 * Lays out the advanced settings: what the windows do on incoming and outgoing calls, what follows
 * a call, the popout call window and Click2Dial. The call behavior lives in the store, where a
 * flipped switch dispatches its new value at once. The popout setting belongs to the platform
 * instead and is read and written through usePlatformSetting. Two of the settings are also
 * reported to analytics as user properties when the user changes them.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  setCallDetailSlideOverBehavior,
  setCallWindowBehaviorIncoming,
  setCallWindowBehaviorOutgoing,
  useAppDispatch,
  useSettingsState,
} from '@/renderer/store';
import { Divider, SettingsCard, SettingsPageFrame, Switch } from '@/renderer/ui';
import { SwitchList } from '../SwitchList';
import { usePlatformSetting } from '../usePlatformSetting';
import { Click2DialSettingsSection } from './Click2DialSettingsSection';

/**
 * The popout card is left out entirely where the platform doesn't support it, so its hooks and its
 * listener don't run there.
 */
export const AdvancedSettingsPage = () => (
  <SettingsPageFrame title={t(k.settings_button_advanced_label)}>
    <SettingsCard title={t(k.settingsPreferences_headline_callBehaviour_label)}>
      <IncomingCallSwitches />
      <Divider />
      <OutgoingCallSwitches />
      <Divider />
      <AfterCallSwitch />
    </SettingsCard>
    {PlatformBridge.settings.popoutCallWindow.supported() && <PopoutCallWindowCard />}
    <Click2DialSettingsSection />
  </SettingsPageFrame>
);

function IncomingCallSwitches() {
  const dispatch = useAppDispatch();
  const behavior = useSettingsState().callWindowBehaviorIncoming;
  // Gives a switch its checked state and its handler for one field, so that the two can't drift
  // apart. The field names are checked against the type of the stored behavior.
  const bind = (field: keyof typeof behavior) => ({
    checked: behavior[field],
    // The action takes the whole behavior, so the other fields have to be copied along. With
    // focusWindow true and the other two false, switching openCallLogging on dispatches
    // focusWindow true, openContactHistory false, openCallLogging true. Without the spread, the
    // first two would be missing.
    onChange: (isOn: boolean) => dispatch(setCallWindowBehaviorIncoming({ ...behavior, [field]: isOn })),
  });
  return (
    <SwitchList title={t(k.settingsPreferences_section_windowBehavior_incomingCalls_heading)}>
      {PlatformBridge.settings.incomingCallFocus.supported() && (
        <Switch
          label={t(k.settingsPreferences_section_windowBehavior_incomingCalls_focusApp_label)}
          subline={t(k.settingsPreferences_section_windowBehavior_incomingCalls_focusApp_description)}
          {...bind('focusWindow')}
        />
      )}
      <Switch
        label={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openContactHistory_label)}
        subline={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openContactHistory_description)}
        {...bind('openContactHistory')}
      />
      <Switch
        label={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openCallLogging_label)}
        subline={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openCallLogging_description)}
        {...bind('openCallLogging')}
      />
    </SwitchList>
  );
}

function OutgoingCallSwitches() {
  const dispatch = useAppDispatch();
  const behavior = useSettingsState().callWindowBehaviorOutgoing;
  // Works like its counterpart for incoming calls but reads and writes the outgoing behavior,
  // which is stored separately: changing one direction leaves the other as it is.
  const bind = (field: keyof typeof behavior) => ({
    checked: behavior[field],
    onChange: (isOn: boolean) => dispatch(setCallWindowBehaviorOutgoing({ ...behavior, [field]: isOn })),
  });
  return (
    <SwitchList title={t(k.settingsPreferences_section_windowBehavior_outgoingCalls_heading)}>
      <Switch
        label={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openContactHistory_label)}
        subline={t(k.settingsPreferences_section_windowBehavior_outgoingCalls_openContactHistory_description)}
        {...bind('openContactHistory')}
      />
      <Switch
        label={t(k.settingsPreferences_section_windowBehavior_incomingCalls_openCallLogging_label)}
        subline={t(k.settingsPreferences_section_windowBehavior_outgoingCalls_openCallLogging_description)}
        {...bind('openCallLogging')}
      />
    </SwitchList>
  );
}

function AfterCallSwitch() {
  const dispatch = useAppDispatch();
  const { callDetailSlideOverBehavior } = useSettingsState();

  // On stands for opening: true stores 'open-after-call', false stores
  // 'suppress-opening-after-call'. The switch below compares with the same string, so a new name
  // has to be changed in both places. Analytics gets the very value that is stored.
  function change(opensCallLog: boolean) {
    const behavior = opensCallLog ? 'open-after-call' : 'suppress-opening-after-call';
    amplitudeUpdateUserProperty('slide_over_behaviour_at_call_end', behavior);
    dispatch(setCallDetailSlideOverBehavior(behavior));
  }

  return (
    <SwitchList title={t(k.settingsPreferences_section_slideOverBehavior_heading)}>
      <Switch
        label={t(k.settingsPreferences_section_slideOverBehavior_suppressCallLogging_label)}
        subline={t(k.settingsPreferences_section_slideOverBehavior_suppressCallLogging_description)}
        checked={callDetailSlideOverBehavior === 'open-after-call'}
        onChange={change}
      />
    </SwitchList>
  );
}

function PopoutCallWindowCard() {
  const { popoutCallWindow } = PlatformBridge.settings;
  // The false is the value handed to the hook to start with. Of what it returns, change passes on
  // the user's choice, while show takes over a value that the platform has announced.
  const { value, change, show } = usePlatformSetting(popoutCallWindow, false, 'popout call window setting');
  // The setting can also change outside this page, and the listener brings the switch into line.
  // The arrow function returns the result of onSettingChanged, which React takes as the effect's
  // cleanup, so braces around the body would lose it. The listener must call show, not change, or
  // an announced value would be sent back as a new choice.
  useEffect(() => popoutCallWindow.onSettingChanged((_event, isOn) => show(isOn)), [popoutCallWindow, show]);

  // Analytics is told first and doesn't wait for the platform's answer. The result of change is
  // dropped on purpose, as the void says.
  function setEnabled(isOn: boolean) {
    amplitudeUpdateUserProperty('popout_call_window_setting_enabled', isOn);
    void change(isOn);
  }

  const title = t(k.settingsLabs_settings_floating_call_widget_title);
  return (
    <SettingsCard title={title}>
      <Switch
        label={title}
        subline={t(k.settingsLabs_settings_floating_call_widget_description)}
        checked={value}
        onChange={setEnabled}
      />
    </SettingsCard>
  );
}
