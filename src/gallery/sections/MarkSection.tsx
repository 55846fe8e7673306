/*
 * Renders three sections of small interface marks: tabs, then badges and icons, then links and
 * highlighted text. Most specimens have fixed props. Two states make the others respond: one holds
 * the selected tab, the other links a switch to the icons that can show success.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import {
  Badge,
  ChannelIcon,
  Divider,
  ExternalTextLink,
  LinkSize,
  LinkStyle,
  LoadingSuccessIcon,
  MissedCallsBadge,
  SearchHighlightText,
  SuccessCheckIcon,
  Switch,
  Tab,
  Tabs,
  TopicBadge,
} from '@/renderer/ui';
import { Line, Section } from '../Section';

export function MarkSection() {
  // Has to equal the `value` of one of the tabs below. `Tabs` is controlled, so the selection
  // moves only because `onValueChange` writes the new value back here.
  const [tab, setTab] = useState('inbox');
  // Shared by the "Success" switch, the copy icon and the first refresh icon, so one toggle shows
  // both icons before and after. The second refresh icon doesn't follow it: its props keep it
  // loading.
  const [isSuccess, setIsSuccess] = useState(false);
  // A fragment, as three sections are returned side by side. In the last one the highlight pieces
  // have to join up to the whole text, spaces included: "Marlene " + "Vos" + "s" gives "Marlene
  // Voss", with only the middle piece marked as a hit.
  return (
    <>
      <Section title="Tabs">
        <Tabs value={tab} onValueChange={setTab} ariaLabel="Channel">
          <Tab value="inbox">Inbox</Tab>
          <Tab value="availability">Availability [3]</Tab>
          <Tab value="favorites">
            <Icons.Favorite /> Favorites
          </Tab>
          <Tab value="statistics" disabled>
            Statistics
          </Tab>
        </Tabs>
      </Section>
      <Section title="Badges, counters, marks">
        <Line>
          <Badge label="Beta" />
          <Badge type="connected" label="Connected" />
          <Badge type="connecting" label="Connecting" icon={<Icons.Refresh />} />
          <Badge type="error" label="Open" />
          <MissedCallsBadge missedCalls={4} />
          <MissedCallsBadge missedCalls={100} />
          {['red', 'yellow', 'blue', 'purple'].map((color) => (
            <TopicBadge key={color} color={color}>
              Topic
            </TopicBadge>
          ))}
        </Line>
        <Line>
          <ChannelIcon icon={{ type: 'default', icon: '🛎️' }} />
          <ChannelIcon icon={{ type: 'default', icon: '🛎️' }} hasBackground={false} />
          <ChannelIcon icon={{ type: 'personal', icon: '👤' }} />
          <ChannelIcon icon={{ type: 'personal', icon: '👤' }} isActive />
          <ChannelIcon isLocked />
          <SuccessCheckIcon icon={<Icons.Copy />} isSuccess={isSuccess} size="small" />
          <LoadingSuccessIcon icon={<Icons.Refresh />} isLoading={false} isSuccessful={isSuccess} />
          <LoadingSuccessIcon icon={<Icons.Refresh />} isLoading isSuccessful={false} />
          <Switch checked={isSuccess} onChange={setIsSuccess} label="Success" />
        </Line>
      </Section>
      <Section title="Links and text">
        <Line>
          <ExternalTextLink to="https://example.com">
            {t(k.global_button_saveSettingsAndRestart_label)}
          </ExternalTextLink>
          <ExternalTextLink to="https://example.com" size={LinkSize.LARGE}>
            {t(k.global_button_saveSettingsAndRestart_label)}
          </ExternalTextLink>
          <span>
            A link{' '}
            <ExternalTextLink to="https://example.com" linkStyle={LinkStyle.INLINE} size={LinkSize.LARGE}>
              inside a text
            </ExternalTextLink>{' '}
            that goes on.
          </span>
        </Line>
        <SearchHighlightText
          text="Marlene Voss"
          searchHighlight={{
            texts: [
              { type: 'text', value: 'Marlene ' },
              { type: 'hit', value: 'Vos' },
              { type: 'text', value: 's' },
            ],
          }}
        />
        <Divider text={t(k.global_description_anonymous)} />
      </Section>
    </>
  );
}
