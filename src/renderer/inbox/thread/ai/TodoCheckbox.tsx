import clsx from 'clsx';
import type { InboxEventIdentifier } from '@/renderer/data';
import { setActionItemChecked } from '@/renderer/store';
import { Checkbox, useOptimisticValue } from '@/renderer/ui';
import styles from './TodoCheckbox.module.css';

type TodoCheckboxProps = {
  item: { id: string; text: string; checked: boolean };
  inboxEventIdentifier: InboxEventIdentifier;
};

/** One to-do that AI found in a call. A tick shows at once, and is taken back with a word when it can't be saved. */
export function TodoCheckbox({ item, inboxEventIdentifier }: TodoCheckboxProps) {
  const [isChecked, setIsChecked] = useOptimisticValue(
    item.checked,
    (checked) => setActionItemChecked(inboxEventIdentifier, item.id, checked),
    { logMessage: 'Could not tick the todo' },
  );
  return (
    <Checkbox
      className={styles.todo}
      checked={isChecked}
      onCheckedChange={setIsChecked}
      label={<span className={clsx(styles.text, isChecked && styles.done)}>{item.text}</span>}
    />
  );
}
