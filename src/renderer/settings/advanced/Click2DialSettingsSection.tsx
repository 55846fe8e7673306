/*
 * Lists the Click2Dial extension for three browsers, with a link to get it, and puts the choice of
 * the fixed sender and a help link below. The row of the browser in use is marked by comparing its
 * name with what the platform reports. The links come from the build settings, so they are fixed
 * per build and not per user.
 */
import type { ComponentType, SVGProps } from 'react';
import { k, t } from '@/i18n';
import { getWebAddress } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getBuildSettings } from '@/renderer/data';
import { ChromeLogo, ExternalTextLink, SettingsCard } from '@/renderer/ui';
import { EdgeLogo, FirefoxLogo } from './BrowserLogos';
import { Click2DialChannelSwitch } from './Click2DialChannelSwitch';
import styles from './Click2DialSettingsSection.module.css';

export function Click2DialSettingsSection() {
  // If the platform reports no browser this is undefined, and no row is marked. The names compared
  // below are the platform's short ones, 'Chrome' and 'Edge', not the full names shown.
  const browser = PlatformBridge.browser()?.browser;
  const build = getBuildSettings();
  return (
    <SettingsCard title={t(k.settingsAdvanced_click2dial_headline)} noPadding className={styles.card}>
      <ul>
        <BrowserExtensionRow
          name="Google Chrome"
          Logo={ChromeLogo}
          isCurrentBrowser={browser === 'Chrome'}
          extensionUrl={build.VITE_CHROME_EXTENSION_URL}
        />
        <BrowserExtensionRow
          name="Microsoft Edge"
          Logo={EdgeLogo}
          isCurrentBrowser={browser === 'Edge'}
          extensionUrl={build.VITE_EDGE_EXTENSION_URL}
        />
        <BrowserExtensionRow
          name="Firefox"
          Logo={FirefoxLogo}
          isCurrentBrowser={browser === 'Firefox'}
          extensionUrl={build.VITE_FIREFOX_EXTENSION_URL}
        />
      </ul>
      <div className={styles.channel}>
        <Click2DialChannelSwitch />
        <ExternalTextLink to={getWebAddress('click2DialHelp')} className={styles.help}>
          {t(k.settingsAdvanced_extension_click2dial_faqLabel)}
        </ExternalTextLink>
      </div>
    </SettingsCard>
  );
}

type BrowserExtensionRowProps = {
  name: string;
  /**
   * Must pass its SVG props on to the svg element, as the row sets the size through them.
   */
  Logo: ComponentType<SVGProps<SVGSVGElement>>;
  isCurrentBrowser: boolean;
  extensionUrl: string;
};

/**
 * The mark is extra information and nothing more: the link is there in whichever browser the page
 * is open, so an extension can be fetched for another one too.
 */
const BrowserExtensionRow = ({ name, Logo, isCurrentBrowser, extensionUrl }: BrowserExtensionRowProps) => (
  <li className={styles.row}>
    <Logo width={18} height={18} />
    <span className={styles.name}>
      {name}
      {isCurrentBrowser && <small>{t(k.settingsAdvanced_extension_click2dial_currentBrowser_label)}</small>}
    </span>
    <ExternalTextLink to={extensionUrl} className={styles.store}>
      {t(k.settingsIntegrations_button_openExtension_label)}
    </ExternalTextLink>
  </li>
);
