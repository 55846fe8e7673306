/*
 * Draws two cards with stars and a pointer as separate SVGs in one frame, each with its own class,
 * so that the stylesheet can treat them apart from each other.
 */
import styles from './FavoritesIllustration.module.css';

/**
 * Drawn around the origin, so a translation puts its centre in place.
 */
const STAR = 'M0-10.5 3.1-4.1 10.1-3.1 5 1.8 6.2 8.8 0 5.5-6.2 8.8-5 1.8-10.1-3.1-3.1-4.1Z';

/** Two cards with a star, which a mouse pointer clicks. */
export const FavoritesIllustration = () => (
  <div className={styles.frame}>
    <BackgroundCard className={styles.background} />
    <ForegroundCard className={styles.foreground} />
    <MousePointer className={styles.mouse} />
  </div>
);

/**
 * Card and star share one group and tilt together, 10° counterclockwise; the rectangle starts at
 * minus half its size to turn about its centre.
 */
const BackgroundCard = ({ className }: { className?: string }) => (
  <svg aria-hidden="true" width="76" height="53" viewBox="0 0 76 53" className={className}>
    <g transform="translate(38 26.5) rotate(-10)">
      <rect
        x="-31.62"
        y="-18.12"
        width="63.25"
        height="36.25"
        rx="6.9"
        className={styles.card}
        strokeWidth="1.75"
      />
      <path d={STAR} className={styles.stillStar} />
    </g>
  </svg>
);

/** Its star is its only path, so that the animation can find it. */
const ForegroundCard = ({ className }: { className?: string }) => (
  <svg aria-hidden="true" width="83" height="60" viewBox="0 0 83 60" className={className}>
    <rect
      x="-32.98"
      y="-19.48"
      width="65.97"
      height="38.97"
      rx="8.1"
      className={styles.card}
      strokeWidth="1.75"
      transform="translate(41.5 26.5) rotate(8.3)"
    />
    <g transform="translate(41.5 26)">
      <path d={STAR} className={styles.star} />
    </g>
  </svg>
);

/**
 * The tip is the path's first point, 7.5 by 4.5 from the upper left, not the corner of the
 * drawing.
 */
const MousePointer = ({ className }: { className?: string }) => (
  <svg aria-hidden="true" width="34" height="33" viewBox="0 0 34 33" className={className}>
    <path
      d="M7.5 4.5 26 14.5 17.5 16.8 13.2 24.5Z"
      className={styles.card}
      strokeWidth="1.75"
      strokeLinejoin="round"
    />
  </svg>
);
