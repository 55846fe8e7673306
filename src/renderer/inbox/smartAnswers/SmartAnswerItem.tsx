/*
 * Draws one question with its answer, or with a hint when there is none, and a menu for the
 * answer. It holds no state and leaves the work to the callbacks it is given.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { MenuItem } from '@/renderer/ui';
import { Hint } from '../detail/Hint';
import { SectionMenu } from '../detail/SectionMenu';
import styles from './SmartAnswerItem.module.css';

type SmartAnswerItemProps = {
  title: string;
  /**
   * An empty text shows the hint, just as a missing one does.
   */
  text?: string;
  /**
   * For others the menu still opens, but its entries are disabled.
   */
  isOwner: boolean;
  /** Absent while the question has no answer. */
  actions?: { copyToNote?: () => void; copy: () => void; delete: () => void };
};

/**
 * The menu depends on `actions` and the hint on `text`, each by itself. The caller therefore has
 * to leave out `actions` where there is no answer, or the hint would get a menu.
 */
export function SmartAnswerItem({ title, text, isOwner, actions }: SmartAnswerItemProps) {
  return (
    <article className={styles.item}>
      <header className={styles.header}>
        <h2 className={styles.title}>{title}</h2>
        {actions && (
          <SectionMenu>
            <MenuItem disabled={!isOwner} onClick={actions.copyToNote}>
              <Icons.Add size={16} />
              {t(k.callDetailSummary_button_copySummaryToNote_text)}
            </MenuItem>
            <MenuItem disabled={!isOwner} onClick={actions.copy}>
              <Icons.Copy size={16} />
              {t(k.global_button_copy_label)}
            </MenuItem>
            <MenuItem critical disabled={!isOwner} onClick={actions.delete}>
              <Icons.Delete size={16} />
              {t(k.global_button_delete_label)}
            </MenuItem>
          </SectionMenu>
        )}
      </header>
      {text ? <p>{text}</p> : <Hint>{t(k.smartAnswersView_answer_not_generated)}</Hint>}
    </article>
  );
}
