/*
 * Draws two browser logos as inline SVG for the list of browser extensions. Both are hidden from
 * screen readers, so the browser's name has to stand beside them as text. The size comes from the
 * caller's props, and the viewBox scales the drawing to it: at a width of 18, the 256 units of the
 * first logo shrink to 18 pixels.
 */
import { type SVGProps, useId } from 'react';

export function EdgeLogo(props: SVGProps<SVGSVGElement>) {
  // Gradient ids count for the whole document. A generated one keeps a second copy of the logo
  // from referring to the first one's gradient.
  const crest = useId();
  return (
    <svg aria-hidden="true" viewBox="0 0 256 256" {...props}>
      <linearGradient id={crest} x1="0" y1="0" x2="1" y2="0.6">
        <stop stopColor="#1b9de2" />
        <stop offset="0.55" stopColor="#2bc3d2" />
        <stop offset="1" stopColor="#5fdc62" />
      </linearGradient>
      <path
        fill="#0c59a4"
        d="M104 112c-10 50 34 104 122 80 6-2 10 3 6 9a128 128 0 0 1-70 50C84 256 50 170 104 112Z"
      />
      <path
        fill="#1583d8"
        d="M0 126C6 60 110 56 142 102c-30-12-58 16-58 60 0 50 38 88 78 89A128 128 0 0 1 0 126Z"
      />
      <path
        fill={`url(#${crest})`}
        d="M0 126a128 128 0 0 1 256-14c0 38-28 60-62 60-28 0-50-10-42-22 8-10 10-18 6-30C142 66 20 44 0 126Z"
      />
    </svg>
  );
}

export function FirefoxLogo(props: SVGProps<SVGSVGElement>) {
  // Two gradients need two ids, one for the disc and one for the shape painted over it.
  const [globe, flame] = [useId(), useId()];
  return (
    <svg aria-hidden="true" viewBox="0 0 512 512" {...props}>
      <linearGradient id={globe} x2="0" y2="1">
        <stop stopColor="#9059ff" />
        <stop offset="1" stopColor="#592acb" />
      </linearGradient>
      <linearGradient id={flame} x1="0.8" x2="0.2" y2="1">
        <stop stopColor="#ffe226" />
        <stop offset="0.45" stopColor="#ff8a16" />
        <stop offset="1" stopColor="#e31587" />
      </linearGradient>
      <circle cx="256" cy="270" r="150" fill={`url(#${globe})`} />
      <path
        fill={`url(#${flame})`}
        d="M330 4c30 56 84 84 110 150l2-44c36 44 58 104 58 160a244 244 0 0 1-488 0c0-64 30-130 76-170l12 56c24-34 54-54 80-60-6 26 2 56 22 78l62 20c-8 34-44 46-80 66-18 12-22 28-20 44a104 104 0 0 0 204-28c0-50-30-84-70-108-30-50-16-124 32-164Z"
      />
    </svg>
  );
}
