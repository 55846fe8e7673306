import { useEffect } from 'react';
import { followEarlyTyping } from './earlyTyping';

/** Has the omnibar ready by the time that somebody wants it, and loses nothing that they type before. */
export function useOmnibarWarmUp(): void {
  useEffect(followEarlyTyping, []);
  useEffect(() => {
    const request = requestIdleCallback(() => {
      // Opening it tries again, and tells when that fails too.
      import('./OmnibarDialog').catch(() => {});
    });
    return () => cancelIdleCallback(request);
  }, []);
}
