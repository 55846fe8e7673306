import type { CSSProperties, FunctionComponent, ReactNode } from 'react';

type IconProps = {
  /** Edge length in px. A container's style for its `svg` children wins over it. */
  size?: number;
  color?: string;
  /** Colour of the second tone of two-tone glyphs. */
  color2?: string;
  className?: string;
  [attribute: `aria-${string}` | `data-${string}`]: string | boolean | undefined;
};

export type IconComponent = FunctionComponent<IconProps>;

/** Makes the component that draws a symbol of the sprite. */
export function createIcon(symbolId: string, iconName: string): IconComponent {
  return Object.assign((props: IconProps) => drawSymbol(symbolId, props), { displayName: iconName });
}

function drawSymbol(symbolId: string, { size = 16, color, color2, ...attributes }: IconProps): ReactNode {
  const style = (color || color2) && ({ color, '--color2': color2 } as CSSProperties);
  return (
    <svg aria-hidden="true" width={size} height={size} style={style || undefined} {...attributes}>
      <use href={`#${symbolId}`} />
    </svg>
  );
}
