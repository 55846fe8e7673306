/*
 * Shows the given key combinations as non-interactive hints in a footer, in the order of the
 * array.
 */
import type { KeyCombination } from '@/renderer/core/shortcuts';
import { ShortcutHint } from '@/renderer/ui';
import styles from './SearchFooter.module.css';

/**
 * Each `name` also serves as the React key, so names must differ within one list.
 */
type SearchFooterProps = { hints: { name: string; combination: KeyCombination }[] };

/** The keys that work in a search dialog. */
export const SearchFooter = ({ hints }: SearchFooterProps) => (
  <footer className={styles.footer}>
    {hints.map((hint) => (
      <ShortcutHint
        key={hint.name}
        {...hint}
        variant="secondary"
        interactive={false}
        classname={styles.hint}
      />
    ))}
  </footer>
);
