/*
 * Draws each distinct topic once as a tag, and nothing for an empty list.
 */
import styles from './TopicTags.module.css';

export const TopicTags = ({ topics }: { topics: string[] }) =>
  topics.length > 0 && (
    <div className={styles.tags}>
      {[...new Set(topics)].map((topic) => (
        <span key={topic}>{topic}</span>
      ))}
    </div>
  );
