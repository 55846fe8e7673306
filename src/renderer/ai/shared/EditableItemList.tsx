/*
 * Lays out editable entries in a card, with a delete button in each entry and an add button below
 * them. The caller owns the list and changes it in the callbacks.
 */
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { Button, ButtonSize, ButtonType, Divider, IconButton, SettingsCard } from '@/renderer/ui';
import styles from './EditableItemList.module.css';

type EditableItemListProps = {
  /** `EditableItem`s. */
  children: ReactNode[];
  addLabel: string;
  /** Absent while nothing can be added. */
  addItem?: () => void;
  /**
   * Without it there is no limit and no count. With 5, a list of 3 adds `(3/5)` to the label.
   */
  maxItems?: number;
};

export function EditableItemList({ children, addLabel, addItem, maxItems }: EditableItemListProps) {
  // Counts the entries of the array, so a `null` or `false` among the children would count too. A
  // list that is already over the limit is full as well.
  const isFull = maxItems !== undefined && children.length >= maxItems;
  return (
    <SettingsCard className={styles.card}>
      {children}
      <Button
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.MICRO}
        className={styles.add}
        disabled={!addItem || isFull}
        onClick={addItem}
      >
        <Icons.Add size={16} />
        {maxItems === undefined ? addLabel : `${addLabel} (${children.length}/${maxItems})`}
      </Button>
    </SettingsCard>
  );
}

type EditableItemProps = { children: ReactNode; deleteLabel: string; onDelete: () => void };

/**
 * The divider follows the last item too, where it sets off the add button.
 */
export const EditableItem = ({ children, deleteLabel, onDelete }: EditableItemProps) => (
  <>
    <div className={styles.item} data-leaves-focus>
      {children}
      <div className={styles.delete}>
        <IconButton
          icon={<Icons.Delete size={16} />}
          ariaLabel={deleteLabel}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          critical
          onClick={onDelete}
        />
      </div>
    </div>
    <Divider />
  </>
);
