import clsx from 'clsx';
import styles from './SearchHighlightText.module.css';

export type SearchHighlight = { texts: { type: 'hit' | 'text'; value: string }[] };
type SearchHighlightTextProps = {
  text: string;
  searchHighlight?: SearchHighlight | null;
  className?: string;
};

/** One line of text, with the hits of a search marked. */
export function SearchHighlightText({ text, searchHighlight, className }: SearchHighlightTextProps) {
  if (!searchHighlight) return <span className={clsx(styles.line, className)}>{text}</span>;
  return (
    <span className={styles.line}>
      {searchHighlight.texts.map(({ type, value }, index) => {
        const Segment = type === 'hit' ? 'mark' : 'span';
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: segments have no identity but their place
          <Segment key={index} className={className}>
            {value}
          </Segment>
        );
      })}
    </span>
  );
}
