/*
 * Lays out three card drawings in a frame and gives each its entrance class. The caller chooses
 * glyphs, sizes and offsets; the stylesheet gets the accent colour and the bottom card's start
 * through custom properties on the frame.
 */
import type { CSSProperties } from 'react';
import styles from './AnimatedCardsIllustration.module.css';
import { CardDrawing, type CardDrawingProps } from './CardDrawing';

/**
 * The class is left out because it carries the entrance, which is set below.
 */
type Card = Omit<CardDrawingProps, 'className'>;

type AnimatedCardsIllustrationProps = {
  topLeft: Card;
  topRight: Card;
  bottom: Card;
  width: number;
  topLeftOffset?: number;
  topRightOffset?: number;
  /** How far below its place the bottom card starts. */
  bottomStartOffset: number;
  accent?: string;
};

/** Three cards that fly into their places when the illustration is shown. */
export function AnimatedCardsIllustration({
  topLeft,
  topRight,
  bottom,
  width,
  topLeftOffset = 0,
  topRightOffset = 0,
  bottomStartOffset,
  accent = 'var(--zel-color-global-content-primary-intense)',
}: AnimatedCardsIllustrationProps) {
  // React adds px to the numeric width but not to custom properties, so the offset brings its own
  // unit.
  const frame = { width, '--accent': accent, '--bottom-start': `${bottomStartOffset}px` } as CSSProperties;
  return (
    <div className={styles.frame} style={frame}>
      <div className={styles.topLeft} style={{ top: topLeftOffset }}>
        <CardDrawing {...topLeft} className={styles.flyFromRight} />
      </div>
      <div className={styles.topRight} style={{ top: topRightOffset }}>
        <CardDrawing {...topRight} className={styles.flyFromLeft} />
      </div>
      <div className={styles.bottom}>
        <CardDrawing {...bottom} className={styles.rise} />
      </div>
    </div>
  );
}
