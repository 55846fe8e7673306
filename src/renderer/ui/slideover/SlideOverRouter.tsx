import { type ComponentType, Suspense, useEffect, useRef } from 'react';
import { type SlideOverRequest, useSlideoverState } from '@/renderer/store';
import { focusFirstFocusable } from '../controls/focus/focusFirstFocusable';
import styles from './SlideOverRouter.module.css';
import { slideOverViews } from './slideOverViews';

const SLIDE_OVER_FOCUS_DELAY_MS = 250;

/** The view of the open slide-over request. */
export function SlideOverRouter() {
  const { currentSlideover } = useSlideoverState();
  const wrapper = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!currentSlideover) return;
    const timer = setTimeout(() => {
      if (!wrapper.current?.contains(document.activeElement)) focusFirstFocusable(wrapper.current);
    }, SLIDE_OVER_FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [currentSlideover]);

  return (
    currentSlideover && (
      <div ref={wrapper} className={styles.wrapper}>
        <Suspense fallback={null}>
          <SlideOverView key={getViewKey(currentSlideover)} request={currentSlideover} />
        </Suspense>
      </div>
    )
  );
}

function SlideOverView({ request }: { request: SlideOverRequest }) {
  const View = slideOverViews.get(request.type) as ComponentType<SlideOverRequest['params']> | undefined;
  return View && <View {...request.params} />;
}

/** Another inbox event gets a fresh view; a new request for the shown one updates it in place. */
const getViewKey = (request: SlideOverRequest) =>
  request.type === 'inboxEventDetail'
    ? `${request.type}:${request.params.inboxEventIdentifier.docId}`
    : request.type;
