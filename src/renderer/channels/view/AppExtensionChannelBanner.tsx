/*
 * Warns that the app doesn't ring for this channel and offers a button that activates it. The
 * banner doesn't hide itself after a success: ChannelPage renders it only while the channel's
 * settings in the store say that the app extension is inactive.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { setAppExtensionInChannel } from '@/renderer/core/api/channelsApi';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { Button, ButtonSize, InlineBanner, NotificationTone, useRequest } from '@/renderer/ui';
import styles from './ChannelHeader.module.css';

/** Leaves when the user's member info lists the app among the devices that ring. */
export function AppExtensionChannelBanner({ channelId }: { channelId: string }) {
  const { webUserId } = useCurrentUser();
  const username = useAppSelector(({ extensions }) => extensions.appExtension?.username);
  const [run, isRunning] = useRequest('Error while activating app extension');
  // The app extension may not be in the store yet. Without its username a click sends nothing, and
  // the button shows no loading state.
  const activate = () => username && run(() => setAppExtensionInChannel(username, channelId, webUserId));

  return (
    <InlineBanner
      className={styles.banner}
      tone={NotificationTone.WARNING}
      customIcon={<Icons.CallCancel />}
      message={t(k.channelView_appExtension_banner_headline)}
      actions={
        <Button buttonSize={ButtonSize.MICRO} loading={isRunning} onClick={activate}>
          {t(k.channelView_appExtension_banner_description_button)}
        </Button>
      }
    />
  );
}
