/*
 * Shows text fields, selects, search inputs, switches, checkboxes and chips, with live specimens
 * beside fixed ones. A few state values are shared by many controls, so using one control can
 * visibly change others. Specimens for an error, an empty or a disabled state get constant values,
 * which keeps them in that state.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Checkbox, ChipCheckbox, SearchInput, Select, Switch, TextInput } from '@/renderer/ui';
import { Half, Line, Section } from '../Section';

export function FieldSection() {
  // Displayed by the name field alone. The other text fields pass the same setter but show
  // constants, so a change reported by one of them lands in the name field.
  const [text, setText] = useState('Marlene Voss');
  // Typing and clearing both go through this state; clearing sets it to an empty string. The
  // disabled search input has a constant empty value and a clear handler that does nothing.
  const [search, setSearch] = useState('Voss');
  // The trigger prints this value directly, which works because each item's value equals its
  // visible text. An item whose value differs from its text would need a lookup here. The second
  // select gets no value, so its trigger has only the placeholder to show.
  const [channel, setChannel] = useState('Support');
  // Drives the switches, checkboxes and chips that are not disabled, half of them inverted, so on
  // and off are visible together. At the start it is true and the noise cancellation switch is
  // off. Turning that on calls its handler with true, which sets this to false: the inverted
  // controls go on and the direct ones off.
  const [isOn, setIsOn] = useState(true);
  return (
    <>
      <Section title="Fields">
        <Half>
          <TextInput label="Name" required value={text} onChange={setText} />
          <TextInput label="Company" placeholder="Company" value="" onChange={setText} />
          <TextInput
            label="E-mail"
            value="marlene@voss"
            errorMessage="Please enter a valid e-mail address."
            onChange={setText}
          />
          <TextInput label="Phone number" disabled value="0221 4710284" onChange={setText} />
          <Select value={channel} onChange={setChannel}>
            <Select.Trigger label="Channel" placeholder="Choose channel">
              {channel}
            </Select.Trigger>
            <Select.List>
              <Select.List.ItemGroup label="Shared">
                <Select.List.Item value="Support">Support</Select.List.Item>
                <Select.List.Item value="Orders">Orders</Select.List.Item>
              </Select.List.ItemGroup>
              <Select.List.Divider />
              <Select.List.Item value="Showroom" disabled>
                Showroom
              </Select.List.Item>
            </Select.List>
          </Select>
          <Select onChange={setChannel} disabled>
            <Select.Trigger label="Microphone" placeholder="None found" required />
            <Select.List>{null}</Select.List>
          </Select>
          <SearchInput
            value={search}
            onChange={setSearch}
            handleClear={() => setSearch('')}
            ariaLabel="Search contact"
            placeholder="Search contact"
          />
          <SearchInput
            value=""
            disabled
            onChange={setSearch}
            handleClear={() => {}}
            ariaLabel="Search, disabled"
          />
        </Half>
      </Section>
      <Section title="Switches, checkboxes, chips">
        <Half>
          <Switch
            checked={isOn}
            onChange={setIsOn}
            label={t(k.global_zelPbxStatus_label_dnd)}
            subline="Blocks all incoming calls on all devices."
          />
          <Checkbox
            checked={isOn}
            onCheckedChange={setIsOn}
            label="Use for calls from my CRM"
            subline="Only for the numbers of this channel."
          />
          <Switch checked={!isOn} onChange={(isOff) => setIsOn(!isOff)} label="Noise cancellation" />
          <Checkbox checked={!isOn} onCheckedChange={(isOff) => setIsOn(!isOff)} label="Don’t show again" />
          <Switch checked disabled onChange={setIsOn} label="Echo cancellation" />
          <Checkbox checked disabled onCheckedChange={setIsOn} label="Not available" />
        </Half>
        <Line>
          <ChipCheckbox
            icon={<Icons.DesktopIncomingDeclined />}
            isActive={isOn}
            labelText="Missed"
            onChange={setIsOn}
          />
          <ChipCheckbox
            icon={<Icons.Voicemail />}
            isActive={!isOn}
            labelText="Voicemail"
            onChange={(isOff) => setIsOn(!isOff)}
          />
          <ChipCheckbox
            icon={<Icons.Pin />}
            isActive={false}
            disabled
            labelText="Pinned"
            onChange={setIsOn}
          />
        </Line>
      </Section>
    </>
  );
}
