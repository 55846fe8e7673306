/*
 * Tells the user that an outgoing call is still below the minimum duration for logging, and offers
 * the way to the settings once the call is over. The outer component settles whether a minimum
 * applies at all, so the ticking inner one is mounted only for calls that need it. The inner one
 * recomputes the duration on each render and disappears when the minimum is reached.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { CallInfo } from '@/renderer/core/calls/CallInfo';
import { showDialog, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { Button, ButtonSize, InlineBanner, NotificationTone, useNow } from '@/renderer/ui';

type MinCallDurationBannerProps = {
  call: Pick<CallInfo, 'direction' | 'establishedAt' | 'terminatedAt'>;
  sessionId: string;
  inCall: boolean;
};

/** Shown while an outgoing call is too short to be logged by itself. */
export function MinCallDurationBanner(props: MinCallDurationBannerProps) {
  // A missing setting counts as 0, and with 0 there is no banner.
  const minimum = useCurrentUser().loggedCallDuration ?? 0;
  return minimum > 0 && props.call.direction === 'OUTGOING' ? (
    <TickingBanner {...props} minimum={minimum} />
  ) : null;
}

function TickingBanner({
  call,
  sessionId,
  inCall,
  minimum,
}: MinCallDurationBannerProps & { minimum: number }) {
  const dispatch = useAppDispatch();
  const { now } = useNow(1000);
  const { establishedAt, terminatedAt } = call;
  // A running call is measured against the clock, an ended one against its end. With a minimum of
  // 30, a call of 29.9 seconds gives 29 and keeps the banner, while 30.0 gives 30 and hides it. A
  // call that was never established stays at 0.
  const seconds = establishedAt ? Math.floor(((terminatedAt ?? now.getTime()) - establishedAt) / 1000) : 0;
  if (seconds >= minimum) return null;

  const openSettings = () => {
    const params = { scrollTo: 'call-logging-min-duration' };
    dispatch(showDialog({ type: 'settings', subPath: 'integrations', params }));
    // A call that wasn't established or lasted less than a second opens the settings without being
    // tracked.
    if (seconds === 0) return;
    amplitudeTrack({
      name: 'Call Log Timer Settings Button Pressed',
      properties: {
        call_log_timer_set_to: minimum,
        call_duration: seconds,
        call_id: sessionId,
        call_direction: 'outgoing',
      },
    });
  };
  return (
    <InlineBanner
      tone={NotificationTone.INFO}
      message={t(k.callLogging_slideOver_minCallDurationBanner_text, minimum)}
      actions={
        !inCall && (
          <Button buttonSize={ButtonSize.SMALL} onClick={openSettings}>
            {t(k.callLogging_slideOver_minCallDurationBanner_settings_button_text)}
          </Button>
        )
      }
    />
  );
}
