import type { CSSProperties, FunctionComponent } from 'react';

export type IconProps = {
  /** Edge length in px. A container's style for its `svg` children wins over it. */
  size?: number;
  color?: string;
  /** Colour of the second tone of two-tone glyphs. */
  color2?: string;
  className?: string;
  [attribute: `aria-${string}` | `data-${string}`]: string | boolean | undefined;
};

export type IconComponent = FunctionComponent<IconProps>;

export function createIcon(symbolId: string, iconName: string): IconComponent {
  function Icon({ size = 16, color, color2, ...attributes }: IconProps) {
    const style = (color || color2) && ({ color, '--color2': color2 } as CSSProperties);
    return (
      <svg width={size} height={size} style={style || undefined} {...attributes}>
        <use href={`#${symbolId}`} />
      </svg>
    );
  }
  Icon.displayName = iconName;
  return Icon;
}
