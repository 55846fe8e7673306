/** Blocks on a grid of seven columns, as [column, row, width]. */
const STEPPED_M = [
  [1, 0, 1],
  [5, 0, 1],
  [1, 1, 2],
  [4, 1, 2],
  [1, 2, 5],
  [1, 3, 1],
  [3, 3, 1],
  [5, 3, 1],
  [0, 4, 3],
  [4, 4, 3],
];

/**
 * Each block becomes a closed path one unit high: [1, 2, 5] gives `M1 2h5v1h-5z`. The five rows
 * are centred by starting the view box at -1.
 */
export const MistralIcon = () => (
  <svg width={16} height={16} viewBox="0 -1 7 7" fill="currentColor" aria-hidden="true">
    <path d={STEPPED_M.map(([column, row, width]) => `M${column} ${row}h${width}v1h-${width}z`).join('')} />
  </svg>
);

/**
 * One stroke drawn six times, turned by 60 degrees around the origin, which the view box puts in
 * the centre.
 */
export const OpenAiIcon = () => (
  <svg width={16} height={16} viewBox="-8 -8 16 16" fill="none" stroke="currentColor" aria-hidden="true">
    {[0, 60, 120, 180, 240, 300].map((angle) => (
      <path key={angle} d="M-2 1.2v-5a3.4 3.4 0 0 1 6-2.2" transform={`rotate(${angle})`} />
    ))}
  </svg>
);
