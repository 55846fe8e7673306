import { type ComponentType, useEffect, useRef } from 'react';
import {
  getCallLogSessionId,
  hideSlideover,
  type SlideOverRequest,
  useAppDispatch,
  useSlideoverState,
} from '@/renderer/store';
import { ErrorBoundary } from '../errors/ErrorBoundary';
import { focusFirstFocusable } from '../focus/focusFirstFocusable';
import { isInUse } from '../focus/isInUse';
import { isTyping } from '../isTyping';
import styles from './SlideOverRouter.module.css';
import { slideOverViews } from './slideOverViews';

const SLIDE_OVER_FOCUS_DELAY_MS = 250;

/** The view of the open slide-over request. */
export function SlideOverRouter() {
  const dispatch = useAppDispatch();
  const { currentSlideover } = useSlideoverState();
  if (!currentSlideover) return null;
  return (
    // A view that crashes or can't be loaded must not take the page, and perhaps a call, with it.
    <ErrorBoundary
      key={getViewKey(currentSlideover)}
      fallback={null}
      onError={() => dispatch(hideSlideover())}
    >
      <SlideOverView request={currentSlideover} />
    </ErrorBoundary>
  );
}

function SlideOverView({ request }: { request: SlideOverRequest }) {
  const wrapper = useRef<HTMLDivElement>(null);
  const View = slideOverViews.get(request.type) as ComponentType<SlideOverRequest['params']> | undefined;

  useEffect(() => {
    // In a low window the column scrolls, and would stay where the view before has left it.
    const column = wrapper.current?.closest('[data-slide-over]');
    if (column) column.scrollTop = 0;
  }, []);

  // Each request asks for the focus anew.
  useEffect(() => {
    // The note takes it once it can be written. Until then a key must press no button.
    if (request.type === 'callLogging') return;
    const timer = setInterval(() => {
      // The view may still be loading.
      if (!wrapper.current?.hasChildNodes()) return;
      clearInterval(timer);
      if (!isInUse(wrapper.current) && !isTyping()) focusFirstFocusable(wrapper.current);
    }, SLIDE_OVER_FOCUS_DELAY_MS);
    return () => clearInterval(timer);
  }, [request]);

  return (
    <div ref={wrapper} className={styles.wrapper}>
      {View && <View {...request.params} />}
    </div>
  );
}

/** Another inbox event or call gets a fresh view; a new request for the shown one updates it in place. */
const getViewKey = (request: SlideOverRequest) => `${request.type}:${getCallLogSessionId(request) ?? ''}`;
