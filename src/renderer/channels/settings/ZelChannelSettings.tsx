/*
 * Shows the channel settings for accounts with hasZelPbx, which need no save button: the sender
 * number select writes on its own and reports back through onSaved. That callback stamps the time,
 * which brings up the saved mark until a debounced effect clears it. Below the select come the
 * numbers that reach the channel and a link to its routing page.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { restPath } from '@/renderer/core/paths';
import { getAppBaseUrl } from '@/renderer/data';
import { type Channel, useHasMigrated } from '@/renderer/store';
import { ExternalTextLink, FeatureHint, LinkSize, useDebouncedEffect } from '@/renderer/ui';
import styles from './ChannelSettings.module.css';
import { ChannelSettingsLayout, IncomingNumbersSection } from './ChannelSettingsLayout';
import { SenderNumberSelect } from './SenderNumberSelect';

const SAVED_MARK_MS = 2000;

/** The sender number is the user's own for each channel, and is saved with every choice. */
export function ZelChannelSettings({ channel }: { channel: Channel }) {
  const hasMigrated = useHasMigrated();
  // Holding a time lets a further save change the value, so the debounced effect counts again:
  // saves at 0 and 1500 ms leave the mark up until 3500.
  const [savedAt, setSavedAt] = useState<number>();
  const { phoneNumbers, directDial } = channel;

  useDebouncedEffect(() => setSavedAt(undefined), [savedAt], SAVED_MARK_MS);

  // The status element at the end stays mounted and just its content changes, because screen
  // readers announce changes inside a live region that is already there.
  return (
    <ChannelSettingsLayout channel={channel} headline={t(k.channelSettings_headline)}>
      <div className={styles.fields}>
        {hasMigrated && (
          <FeatureHint
            id="account-migration-channelsettings-hint"
            isFloating={false}
            headline={t(k.global_featureHint_zelpbx_migration_channelSettings_headline)}
            description={t(k.global_featureHint_zelpbx_migration_channelSettings_description)}
          />
        )}
        <SenderNumberSelect channel={channel} onSaved={() => setSavedAt(Date.now())} />
      </div>
      <IncomingNumbersSection
        phoneNumbers={directDial ? [...phoneNumbers, normalizeStoredPhoneNumber(directDial)] : phoneNumbers}
      />
      <div className={styles.lastLine}>
        <ExternalTextLink
          to={getAppBaseUrl() + restPath`/my-channels/${channel.id}/routing`}
          size={LinkSize.LARGE}
          aria-describedby="channel-routing-hint"
        >
          {t(k.channelSettings_slideOver_externalSettings_label)}
        </ExternalTextLink>
        <span id="channel-routing-hint" hidden>
          {t(k.channelSettings_slideOver_externalSettings_ariaDescription)}
        </span>
        <span className={styles.saved} role="status">
          {savedAt && (
            <>
              <Icons.Success />
              {t(k.channelSettings_saved_label)}
            </>
          )}
        </span>
      </div>
    </ChannelSettingsLayout>
  );
}
