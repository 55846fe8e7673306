/*
 * Draws the current user's profile as a button that opens the avatar menu, with one menu each for
 * audio input and output below it. The presence shown is worked out here from three sources: the
 * stored status, the network and the telephony session. That one result feeds both the button's
 * spoken description and the profile inside it. Who may join the test pool also gets a hint,
 * anchored to the outer element.
 */
import { useRef } from 'react';
import { k, t } from '@/i18n';
import { useWebuserStatus } from '@/renderer/contacts/colleagueStatus';
import { useAccountFeatureFlags, useCurrentUser } from '@/renderer/store';
import { SessionConnectionStatus } from '@/renderer/telephony/contracts';
import { useMultiCall } from '@/renderer/telephony/react';
import {
  dismissFeatureHint,
  FeatureHint,
  FloatingPopover,
  getPresenceStatusLabel,
  SpokenAs,
  useNetworkStatus,
} from '@/renderer/ui';
import { AudioDeviceMenu } from './AudioDeviceMenu';
import { AvatarMenu } from './AvatarMenu';
import styles from './AvatarMenuTrigger.module.css';
import { OwnProfile } from './OwnProfile';
import { joinTestPool, useCanJoinTestPool } from './testPool';

/**
 * Opening the avatar menu dismisses the hint by this id, so the popover and the hint have to share
 * it.
 */
const TEST_POOL_HINT_ID = 'testpool-hint';

type AvatarMenuTriggerProps = { isCollapsed: boolean; showRelativeTime: boolean };

/** The foot of the sidebar: the user with their presence, and the choice of microphone and speaker. */
export function AvatarMenuTrigger({ isCollapsed, showRelativeTime }: AvatarMenuTriggerProps) {
  const { firstName, lastName, webUserId } = useCurrentUser();
  // The hint is placed against the whole account area, not against the button alone.
  const container = useRef<HTMLDivElement>(null);
  const canJoinTestPool = useCanJoinTestPool();
  const { hasZelPbx } = useAccountFeatureFlags();
  const storedStatus = useWebuserStatus(webUserId);
  const { isNetworkOnline } = useNetworkStatus();
  const { sessionConnectionStatus } = useMultiCall();
  // Both conditions are needed: a working network with a session that is still connecting counts
  // as offline too.
  const isConnected = isNetworkOnline && sessionConnectionStatus === SessionConnectionStatus.CONNECTED;
  // With a stored 'ONLINE' and a lost network this gives 'OFFLINE', so a stale presence isn't
  // passed on.
  const status = isConnected ? storedStatus : 'OFFLINE';

  // When expanded, undefined leaves the data attribute out; React would write false as "false",
  // and a selector for the bare attribute would still match.
  return (
    <div ref={container} className={styles.account} data-collapsed={isCollapsed || undefined}>
      <FloatingPopover
        id="avatar-menu"
        ariaLabel={t(k.avatarMenu_greeting, firstName, lastName)}
        placement="right-end"
        offset={8}
        padding={8}
        usePortal
        className={styles.popover}
        onOpen={(isOpen) => isOpen && dismissFeatureHint(TEST_POOL_HINT_ID)}
        renderTrigger={(setReference, triggerProps) => (
          <button
            ref={setReference}
            type="button"
            className={styles.trigger}
            aria-description={status && getPresenceStatusLabel(status)}
            data-avatarmenu=""
            {...triggerProps}
          >
            <SpokenAs text={t(k.avatarMenu_trigger_ariaLabel, firstName, lastName)}>
              <OwnProfile
                status={status}
                // The stored times say nothing about a lost connection.
                showRelativeTime={showRelativeTime && !!hasZelPbx && isConnected}
                hasOnlyAvatar={isCollapsed}
              />
            </SpokenAs>
          </button>
        )}
        content={(close) => <AvatarMenu close={close} />}
      />
      <AudioDeviceMenu type="input" />
      <AudioDeviceMenu type="output" />
      {canJoinTestPool && (
        <FeatureHint
          id={TEST_POOL_HINT_ID}
          headline={t(k.global_featureHint_testpool_headline)}
          description={t(k.global_featureHint_testpool_description)}
          referenceElement={container}
          link={{ text: t(k.global_featureHint_testpool_link), onClick: joinTestPool }}
        />
      )}
    </div>
  );
}
