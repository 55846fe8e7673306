/*
 * Draws the switch for being dialed in to a channel. It keeps no state: the label, the tooltip and
 * the look all follow from `dialedIn`, and a click only calls `onToggle`, so the switch moves once
 * the parent passes the new value.
 */
import { k, t } from '@/i18n';
import { Tooltip } from '@/renderer/ui';
import styles from './ChannelDialInToggle.module.css';

/** The label tells the state, which a pressed or unpressed button would contradict; the tooltip tells what a click does. */
const TEXTS = {
  shared: {
    in: [k.channelHeader_button_login, k.channel_dialOut_button_label],
    out: [k.channelHeader_button_logout, k.channel_dialIn_button_label],
  },
  personal: {
    in: [k.personalChannelHeader_button_login, k.personalChannel_dialOut_button_label],
    out: [k.personalChannelHeader_button_logout, k.personalChannel_dialIn_button_label],
  },
} as const;

type ChannelDialInToggleProps = { dialedIn: boolean; onToggle: () => void; personal?: boolean };

export function ChannelDialInToggle({ dialedIn, onToggle, personal = false }: ChannelDialInToggleProps) {
  // A personal channel that is dialed out takes TEXTS.personal.out: first the label for the state,
  // then the tooltip for the click.
  const [label, tooltip] = TEXTS[personal ? 'personal' : 'shared'][dialedIn ? 'in' : 'out'];
  // React leaves out an attribute that is undefined, so data-checked exists only while dialed in.
  // A false would be written as the text "false" and still match a selector that asks for the
  // attribute's presence.
  const checked = dialedIn ? '' : undefined;
  return (
    <Tooltip content={t(tooltip)} placement="bottom" offset={4} usePortal>
      <button
        type="button"
        className={styles.toggle}
        aria-description={t(tooltip)}
        data-button={`dialInButton-${dialedIn}`}
        onClick={onToggle}
      >
        <span className={styles.track} data-switch="" data-checked={checked}>
          <span className={styles.thumb} data-checked={checked} />
        </span>
        {t(label)}
      </button>
    </Tooltip>
  );
}
