import type { SlideOverParams } from '@/renderer/store';
import { LazyViews } from '../lazyViews';

/** Each view gets the params of its request as its props. */
export const slideOverViews = new LazyViews<SlideOverParams>();
