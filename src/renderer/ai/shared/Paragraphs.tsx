import styles from './Paragraphs.module.css';

/** A text whose line breaks matter. */
export const Paragraphs = ({ text }: { text: string }) => <p className={styles.text}>{text}</p>;
