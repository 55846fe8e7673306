/*
 * Draws a round logo as an inline vector image: a white disc, three coloured segments around it
 * and a blue disc on top, whose radius is 47.63 - 37.7 = 9.93 units smaller, so that a white ring
 * shows.
 */
import type { SVGProps } from 'react';

/**
 * The properties are spread last, so a caller can override the view box or `aria-hidden`.
 */
export const ChromeLogo = (props: SVGProps<SVGSVGElement>) => (
  <svg aria-hidden="true" viewBox="0 0 190.5 190.5" {...props}>
    <circle cx="95.25" cy="95.25" r="47.63" fill="#fff" />
    <path
      fill="#229342"
      d="M54 119.1 12.8 47.6a95.200 95.200 0 0 0 82.500 142.900l41.200-71.400a47.600 47.600 0 0 1-82.500 0Z"
    />
    <path
      fill="#fbc116"
      d="m136.500 119.100-41.250 71.400A95.250 95.250 0 0 0 177.700 47.600H95.250a47.600 47.600 0 0 1 41.250 71.500Z"
    />
    <path
      fill="#e33b2e"
      d="M95.250 47.630h82.480a95.250 95.250 0 0 0-164.960 0L54 119.060a47.630 47.630 0 0 1 41.250-71.430Z"
    />
    <circle cx="95.25" cy="95.25" r="37.700" fill="#1a73e8" />
  </svg>
);
