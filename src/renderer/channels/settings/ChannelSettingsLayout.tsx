/*
 * Draws the frame that a channel's settings sit in, with a lock or group icon and a matching line
 * under the headline, and a table of incoming numbers for the caller to place inside it. The frame
 * renders its children first and then a test-account button that opens the channel's Firestore
 * document in the browser. The number table stands alone: it takes a plain list and reads region
 * and labels from the store itself.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { documentPaths } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getBuildSettings } from '@/renderer/data';
import { type Channel, isPersonalChannel, useAccountState, useCurrentUser } from '@/renderer/store';
import {
  Button,
  ButtonSize,
  CopyContextMenu,
  copyToClipboard,
  DetailPageLayout,
  InlineBanner,
  NotificationTone,
  SlideOverHeader,
  SlideOverSection,
  TestAccountOnlyFieldset,
} from '@/renderer/ui';
import styles from './ChannelSettings.module.css';

type ChannelSettingsLayoutProps = {
  channel: Channel;
  headline: string;
  footer?: ReactNode;
  children: ReactNode;
};

/** What the settings look like on either PBX. */
export function ChannelSettingsLayout({ channel, headline, footer, children }: ChannelSettingsLayoutProps) {
  const { masterSipId } = useCurrentUser();
  const isPersonal = isPersonalChannel(channel);
  const subHeadline = (
    <span className={styles.line}>
      {isPersonal ? <SolidIcons.Lock size={12} /> : <SolidIcons.MultiUserChannel size={12} />}
      {t(isPersonal ? k.channelView_header_info_private : k.channelView_header_info_acd)}
    </span>
  );
  return (
    <DetailPageLayout
      header={<SlideOverHeader headline={headline} subHeadline={subHeadline} />}
      footer={footer}
    >
      <div className={styles.body}>
        {children}
        <TestAccountOnlyFieldset>
          <Button buttonSize={ButtonSize.SMALL} onClick={() => openInConsole(masterSipId, channel.id)}>
            {channel.id}
          </Button>
        </TestAccountOnlyFieldset>
      </div>
    </DetailPageLayout>
  );
}

/**
 * The path goes through encodeURI, which leaves slashes as they are, so the segments of the
 * document path stay separate in the console address.
 */
function openInConsole(accountId: string, channelId: string): void {
  const project = getBuildSettings().VITE_FIREBASE_PROJECT_ID;
  const path = encodeURI(documentPaths.channel(accountId, channelId));
  PlatformBridge.openInBrowser(
    `https://console.firebase.google.com/project/${project}/firestore/data/${path}`,
  );
}

/**
 * phoneNumbers may hold duplicates: the Set keeps the first of each, since the number is also the
 * row's key and React needs keys to be unique. An empty list shows the banner instead of a table.
 */
export function IncomingNumbersSection({ phoneNumbers }: { phoneNumbers: string[] }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const { phoneNumberLabels } = useAccountState();
  // The number's cell and the label's cell both copy the number as stored, not the text on screen.
  const cell = (number: string, text: string) => (
    <td>
      <CopyContextMenu copyOnClick={() => copyToClipboard(number)}>{text}</CopyContextMenu>
    </td>
  );
  return (
    <SlideOverSection headline={t(k.channelSettings_slideOver_incomingNumbers_heading)}>
      {phoneNumbers.length === 0 ? (
        <InlineBanner
          tone={NotificationTone.INFO}
          message={t(k.channelSettings_slideOver_noReachableNumbers_banner_text)}
        />
      ) : (
        <table className={styles.numbers}>
          <tbody>
            {[...new Set(phoneNumbers)].map((number) => (
              <tr key={number}>
                {cell(number, localizePhoneNumber(number, region))}
                {phoneNumberLabels[number] && cell(number, phoneNumberLabels[number])}
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </SlideOverSection>
  );
}
