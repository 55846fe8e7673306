/*
 * Draws one tilted card as SVG and registers the card glyphs in the page's sprite on import, so
 * that the drawing can refer to them by id. The drawing's width selects the card's side, from
 * which radius, glyph size and position follow.
 */
import { registerSpriteSymbol } from '../icons/sprite';
import styles from './CardDrawing.module.css';
import glyphs from './card.icons.json';

const symbolId = (glyph: string) => `icon-card-zel-icon-${glyph}`;

for (const [glyph, markup] of Object.entries(glyphs)) registerSpriteSymbol(markup, symbolId(glyph));

export type CardDrawingProps = {
  glyph: keyof typeof glyphs;
  width: number;
  height: number;
  /** Degrees clockwise. */
  angle: number;
  className?: string;
};

const CORNER_RATIO = 0.186;
const GLYPH_RATIO = 0.42;
/**
 * SVG centres a stroke on its edge, so the border's rectangle is inset by half of this to stay
 * within the face.
 */
const BORDER = 1.75;
const RIM = 1.5;

/** A square card with a glyph on it, turned a little and lying in the upper right of its drawing. */
export function CardDrawing({ glyph, width, height, angle, className }: CardDrawingProps) {
  const side = getCardSide(width);
  const radius = side * CORNER_RATIO;
  const turn = (Math.abs(angle) * Math.PI) / 180;
  // Half the turned card's width: the centres of the rounded corners turn, the radius doesn't.
  // Width 79 at -9.53° gives side 59.7, radius 11.1 and 18.75 × 1.152 + 11.1 ≈ 32.7, so the centre
  // lies at x 44.8, y 34.2.
  const halfExtent = (side / 2 - radius) * (Math.cos(turn) + Math.sin(turn)) + radius;
  const center = { x: width - RIM - halfExtent, y: RIM + halfExtent };
  const square = { x: -side / 2, y: -side / 2, width: side, height: side, rx: radius };
  const glyphSize = side * GLYPH_RATIO;
  return (
    <svg
      aria-hidden="true"
      width={width}
      height={height}
      viewBox={`0 0 ${width} ${height}`}
      className={className}
      data-small={width === 66 || undefined}
    >
      <g className={styles.drawing}>
        {/* Keeps cards that overlap apart: a rim in the page's colour above and to the right. */}
        <g transform={`translate(${center.x + RIM} ${center.y - RIM}) rotate(${angle})`}>
          <rect {...square} className={styles.face} />
        </g>
        <g transform={`translate(${center.x} ${center.y}) rotate(${angle})`}>
          <g className={styles.card}>
            <rect {...square} className={styles.face} />
            <rect
              x={square.x + BORDER / 2}
              y={square.y + BORDER / 2}
              width={side - BORDER}
              height={side - BORDER}
              rx={radius - BORDER / 2}
              className={styles.border}
              strokeWidth={BORDER}
            />
          </g>
          <use
            href={`#${symbolId(glyph)}`}
            x={-glyphSize / 2}
            y={-glyphSize / 2}
            width={glyphSize}
            height={glyphSize}
            className={styles.glyph}
          />
        </g>
      </g>
    </svg>
  );
}

function getCardSide(width: number): number {
  // The side goes in steps, not in proportion: 83 gets 59.7 like 79, and 67 gets 50.2 like 71.
  if (width >= 79) return 59.7;
  return width === 66 ? 47.2 : 50.2;
}
