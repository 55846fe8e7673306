/*
 * Shows a test account's ids, plan, number region and active feature flags, and lets the desktop
 * shell switch between front end environments. The values are read from the store's hooks on each
 * render, and the two id rows open helpdesk pages in the browser. The environment marked as
 * current isn't kept in any state: it is worked out from the host of the page that is running.
 */
import clsx from 'clsx';
import { type AppEnvironment, PlatformBridge } from '@/renderer/core/platform';
import { getBuildSettings } from '@/renderer/data';
import { useAccountFeatureFlags, useAccountState, useCurrentUser, useFeatureFlags } from '@/renderer/store';
import { InfoListItem, Tabs, TestAccountOnlyFieldset } from '@/renderer/ui';
import styles from './ProfileDebugBlock.module.css';

/** What support and developers need to know of a test account. */
export function ProfileDebugBlock() {
  const user = useCurrentUser();
  const domain = useAccountState().account?.domain;
  const { hasZelPbx } = useAccountFeatureFlags();
  // Keeps the names of the flags that are on. flatMap drops the empty arrays, so { a: true, b:
  // false } becomes ['a'].
  const activeFlags = Object.entries(useFeatureFlags()).flatMap(([name, isOn]) => (isOn ? name : []));
  // This only words the reason shown beside the region; the region itself comes from
  // getPhoneNumberRegion. A change to how that is derived has to be repeated here, or the
  // explanation no longer fits.
  const regionSource = domain ? `account domain "${domain}"` : `os language "${user.getLocale()}"`;
  // The path is appended to the base URL as it stands, so it has to bring its own leading slash.
  const openHelpdesk = (path: string) =>
    PlatformBridge.openInBrowser(getBuildSettings().VITE_HELPDESK_BASE_URL + path);

  // hasZelPbx comes from the account's flags and not from activeFlags, which is why it gets a chip
  // of its own after the mapped ones.
  return (
    <TestAccountOnlyFieldset>
      <div className={styles.block}>
        <ApplicationUrlSwitch />
        <InfoListItem
          title="UserId"
          content={user.id}
          onClick={() => openHelpdesk(`/parlona-app-admin/users/${user.id}`)}
        />
        <InfoListItem
          title="WebUser"
          content={user.masterSipId + user.webUserId}
          onClick={() => openHelpdesk(`/helpdesk/show/details/for/${user.masterSipId}`)}
        />
        <ul>
          <InfoListItem title="Plan" content={user.getPlan().id} />
          <InfoListItem
            title="Number Formatting Region"
            content={`${user.getPhoneNumberRegion()} (based on ${regionSource})`}
          />
        </ul>
        <div className={styles.chips}>
          {activeFlags.map((name) => (
            <FeatureFlagChip key={name} flagName={name} title={name} />
          ))}
          {hasZelPbx && <FeatureFlagChip flagName="hasZelPbx" title="ZelPBX" />}
        </div>
      </div>
    </TestAccountOnlyFieldset>
  );
}

/**
 * The order counts: a host that contains both words is 'dev', and one with neither is 'prod'. For
 * example, localhost:3000 gives 'dev'. The results have to match the values of the tabs below, or
 * no tab is shown as selected.
 */
function getAppEnvironment(): AppEnvironment {
  if (location.host.includes('local')) return 'dev';
  return location.host.includes('staging') ? 'staging' : 'prod';
}

/** Moves the desktop shell to another front end. */
const ApplicationUrlSwitch = () => (
  <div className={styles.applicationUrl}>
    <ul>
      <InfoListItem title="Application URL" content={location.origin} />
    </ul>
    {PlatformBridge.platform() === 'desktop' && (
      <Tabs
        value={getAppEnvironment()}
        onValueChange={(environment) => PlatformBridge.setApplicationUrl(environment as AppEnvironment)}
        ariaLabel="app-url-setting"
      >
        <Tabs.Tab value="prod">Prod</Tabs.Tab>
        <Tabs.Tab value="staging">Staging</Tabs.Tab>
        <Tabs.Tab value="dev">Local</Tabs.Tab>
      </Tabs>
    )}
  </div>
);

/**
 * A flag with no class of its name in the stylesheet yields undefined, which clsx leaves out, so
 * the chip keeps the common look.
 */
const FeatureFlagChip = ({ flagName, title }: { flagName: string; title: string }) => (
  <span className={clsx(styles.chip, styles[flagName])} title={title}>
    {title}
  </span>
);
