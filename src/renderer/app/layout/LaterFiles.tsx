import { useEffect } from 'react';
import { keepLaterFiles } from '@/renderer/core/keepLaterFiles';
import { useMultiCall } from '@/renderer/telephony/react';
import { useNetworkStatus } from '@/renderer/ui';

const REST_MS = 10_000;

/** Gets the files of views that haven't been shown yet. A call has the line to itself. */
export function LaterFiles() {
  const isInCall = useMultiCall().activeCall !== null;
  const { isNetworkOnline } = useNetworkStatus();
  const isAtRest = isNetworkOnline && !isInCall;
  useEffect(() => {
    if (!isAtRest) return;
    let stop = () => {};
    const timer = setTimeout(() => {
      stop = keepLaterFiles();
    }, REST_MS);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [isAtRest]);
  return null;
}
