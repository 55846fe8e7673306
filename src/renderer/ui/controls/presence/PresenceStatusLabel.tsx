/*
 * Puts a status into translated words and places the time it has lasted beside them. The word can
 * also be had alone, through the function that the component itself uses.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import styles from './PresenceStatusLabel.module.css';
import { StatusTime, type StatusTimeProps } from './StatusTime';

/**
 * Holds entries, not finished text: `t` runs at each lookup. BUSY and IN_CALL share one wording.
 */
const labels: Partial<Record<string, TranslationEntry>> = {
  DND: k.global_zelPbxStatus_label_dnd,
  RINGING: k.global_zelPbxStatus_label_ringing,
  BUSY: k.global_zelPbxStatus_label_busy,
  IN_CALL: k.global_zelPbxStatus_label_busy,
  OFFLINE: k.global_zelPbxStatus_label_offline,
  ONLINE: k.global_zelPbxStatus_label_online,
  ONLINE_MOBILE_ONLY: k.global_description_mobileOnly,
  PERSONALLY_NOT_AVAILABLE: k.global_zelPbxStatus_label_personallyNotAvailable,
  FOLLOW_UP: k.global_zelPbxStatus_label_followUp,
};

/**
 * Undefined for a status without an entry, in which case the label's text span stays empty.
 */
export function getPresenceStatusLabel(status: string): string | undefined {
  const label = labels[status];
  return label && t(label);
}

type PresenceStatusLabelProps = StatusTimeProps & {
  /** Stands in place of the status's own word, and without its colour. */
  text?: string;
};

/** The status in words, on request with how long it has lasted. */
export function PresenceStatusLabel({ text, ...props }: PresenceStatusLabelProps) {
  // `|| undefined` removes the attribute. React would write a plain false as
  // `data-available="false"`, which a selector for the bare attribute still matches.
  return (
    <span className={styles.label} data-available={(!text && props.status === 'ONLINE') || undefined}>
      <span className={styles.text}>{text ?? getPresenceStatusLabel(props.status)}</span>
      <StatusTime {...props} />
    </span>
  );
}
