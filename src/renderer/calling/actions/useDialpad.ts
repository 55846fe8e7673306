import { useEffect, useRef, useState } from 'react';
import type { CallView } from '@/renderer/telephony/react';
import { hasCallStarted } from './callActions';

/** The open or closed dial pad of a call and the way of its digits into the call. */
export function useDialpad(call: CallView) {
  const [isOpen, setIsOpen] = useState(false);
  const { dtmf, sendDTMF } = call.actions;
  // Runs ahead of the call's own text while fingers are faster than its next view.
  const sent = useRef(dtmf);
  useEffect(() => {
    sent.current = call.actions.dtmf;
  }, [call]);

  /** One bad character drops the whole entry, so that a pasted text never goes out in part. */
  const send = (text: string) => {
    if (!/^[\d*#]+$/.test(text) || !hasCallStarted(call)) return;
    // The call takes its whole text with one new digit at a time.
    for (const digit of text.slice(dtmf.length)) {
      sent.current += digit;
      sendDTMF(sent.current);
    }
  };

  return { isOpen, dtmf, send, toggle: () => setIsOpen((open) => !open), close: () => setIsOpen(false) };
}
