/** Names the slide-over's section; each view has exactly one headline that carries it. */
export const SLIDE_OVER_TITLE_ID = 'slideover-title';
