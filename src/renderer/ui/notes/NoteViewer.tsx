/*
 * Shows a stored note read-only, with a context menu for copying it. The height of the rendered
 * text decides whether there is a toggle at all; the toggle's state then decides whether a long
 * note is cut down.
 */
import clsx from 'clsx';
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Button } from '../controls/button/Button';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { CopyContextMenu } from '../controls/menu/CopyContextMenu';
import { copyToClipboard } from '../controls/menu/copyToClipboard';
import styles from './NoteViewer.module.css';
import { RichText } from './RichText';
import { useOverflowDetection } from './useOverflowDetection';

const MAX_NOTE_HEIGHT_PX = 192;

type NoteViewerProps = {
  note?: { content?: string } | null;
  /** Called after the note was copied from its right-click menu. */
  onCopy?: () => void;
};

export function NoteViewer({ note, onCopy }: NoteViewerProps) {
  // A missing note, or one without content, is shown as empty text.
  const content = note?.content ?? '';
  // The ref goes to the text, while the collapsed class goes to the wrapper around it, so what is
  // measured is the text and not the window that cuts it off.
  const { isOverflowing, ref } = useOverflowDetection(MAX_NOTE_HEIGHT_PX, [content]);
  // Long notes start out open. The state has no effect while the text does not overflow.
  const [isExpanded, setIsExpanded] = useState(true);
  return (
    <CopyContextMenu
      className={styles.viewer}
      copyOnClick={() => copyToClipboard(content, true).then(onCopy)}
    >
      <div className={clsx(styles.window, isOverflowing && !isExpanded && styles.collapsed)}>
        <RichText ref={ref} html={content} />
      </div>
      {isOverflowing && (
        <Button
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          className={styles.toggle}
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          {isExpanded ? <Icons.NavigateUp size={16} /> : <Icons.NavigateDown size={16} />}
          {t(isExpanded ? k.global_button_showLess_label : k.global_button_showMore_label)}
        </Button>
      )}
    </CopyContextMenu>
  );
}
