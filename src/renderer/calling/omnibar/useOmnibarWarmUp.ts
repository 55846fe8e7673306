import { useEffect } from 'react';
import { whenIdle } from '@/renderer/core/waiting';
import { followEarlyTyping } from './earlyTyping';

/** Has the omnibar ready by the time that somebody wants it, and loses nothing that they type before. */
export function useOmnibarWarmUp(): void {
  useEffect(followEarlyTyping, []);
  // Opening it tries again, and tells when that fails too.
  useEffect(() => whenIdle(() => void import('./OmnibarDialog').catch(() => {})), []);
}
