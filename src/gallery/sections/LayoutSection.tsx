/*
 * Renders a sample settings page with fixed texts: a base page holds a back link and two settings
 * frames, the first filled with a card and a section, the second with null as its content. Nothing
 * is loaded or saved.
 */
import { useState } from 'react';
import {
  BackLink,
  Badge,
  BasePageLayout,
  Button,
  ChromeLogo,
  SettingsCard,
  SettingsPageFrame,
  SettingsSection,
  Switch,
  TestAccountOnlyFieldset,
} from '@/renderer/ui';
import { Section } from '../Section';

export function LayoutSection() {
  // The only state here. It starts as true, so the switch first shows as on, and a toggle lasts no
  // longer than this component stays mounted.
  const [isOn, setIsOn] = useState(true);
  return (
    <Section title="Pages and settings">
      <BasePageLayout headline="Contacts" action={<Button>Add</Button>}>
        <BackLink to="/settings" text="Back to settings" />
        <SettingsPageFrame
          title="Audio"
          badge={<Badge label="Beta" />}
          actions={<Button buttonSize="small">Test</Button>}
          description="Which devices calls use."
        >
          <SettingsCard title="Microphone" description="What others hear.">
            <Switch checked={isOn} onChange={setIsOn} label="Noise cancellation" />
            <TestAccountOnlyFieldset>
              <ChromeLogo width={32} />
            </TestAccountOnlyFieldset>
          </SettingsCard>
          <SettingsSection title="Ringtone" description="Played on the second device as well.">
            Harbour
          </SettingsSection>
        </SettingsPageFrame>
        <SettingsPageFrame title="Never seen">{null}</SettingsPageFrame>
      </BasePageLayout>
    </Section>
  );
}
