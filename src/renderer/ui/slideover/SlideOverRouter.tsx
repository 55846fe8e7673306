import { type ComponentType, useEffect, useRef } from 'react';
import { isTyping } from '@/renderer/core/isTyping';
import {
  getCallLogSessionId,
  hideSlideover,
  type SlideOverRequest,
  useAppDispatch,
  useSlideoverState,
} from '@/renderer/store';
import { ErrorBoundary } from '../errors/ErrorBoundary';
import { focusFirstFocusable } from '../focus/focusFirstFocusable';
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
      const view = wrapper.current;
      // The view may still be loading.
      if (!view?.hasChildNodes() || view.querySelector('[aria-busy="true"]')) return;
      clearInterval(timer);
      // An open menu or select holds the focus elsewhere, in a portal.
      const isInUse =
        view.matches(':focus-within') || view.querySelector('[aria-haspopup][aria-expanded="true"]');
      if (isInUse) return;
      const field = view.querySelector<HTMLElement>('[data-wants-focus]');
      if (field) field.focus();
      else if (!isTyping()) focusFirstFocusable(view);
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
