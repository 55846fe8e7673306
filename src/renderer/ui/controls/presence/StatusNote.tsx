import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Tooltip } from '../tooltip/Tooltip';
import styles from './StatusNote.module.css';

type StatusNoteProps = { statusNote?: string | null };

/** A mark beside a name whose tooltip holds the colleague's note. */
export function StatusNotePopover({ statusNote }: StatusNoteProps) {
  return (
    statusNote && (
      <Tooltip content={statusNote} className={styles.mark} usePortal>
        <Icons.AnnotationText aria-label={statusNote} aria-hidden={false} />
      </Tooltip>
    )
  );
}

/** The note itself, for places where it stands under the name. */
export function StatusNoteInline({ statusNote }: StatusNoteProps) {
  return (
    statusNote && (
      <Tooltip content={t(k.global_statusNote_tooltipp)} className={styles.note} usePortal>
        <span className={styles.line}>
          <Icons.AnnotationText />
          <span>{statusNote}</span>
        </span>
      </Tooltip>
    )
  );
}
