import { hideSlideover, type SlideOverParams, useAppDispatch, useSlideoverState } from '@/renderer/store';
import { useIsDialogOpen } from '../dialogs/useIsDialogOpen';
import { LazyViews } from '../lazyViews';
import { useHotkey } from '../shortcuts/useHotkey';

/** Escape also closes a slide-over that has yet to load. Whether a call's log may be closed, that decides itself. */
function LoadingSlideOver() {
  const dispatch = useAppDispatch();
  const isCallLog = useSlideoverState().currentSlideover?.type === 'callLogging';
  useHotkey('esc', () => void dispatch(hideSlideover()), { enabled: !useIsDialogOpen() && !isCallLog });
  return null;
}

/** Each view gets the params of its request as its props. */
export const slideOverViews = new LazyViews<SlideOverParams>(LoadingSlideOver);
