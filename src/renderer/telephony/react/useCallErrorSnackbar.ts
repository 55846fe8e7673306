import { useEffect } from 'react';
import { useSnackbar } from '@/renderer/ui';
import { useMultiCall } from './MultiCallContext';
import { showCallErrorSnackbar } from './showCallErrorSnackbar';

/** Shows the failures of calls that nobody waits for. The main layout mounts it once. */
export function useCallErrorSnackbar(): void {
  const { eventEmitter } = useMultiCall();
  const snackbar = useSnackbar();
  useEffect(() => {
    const show = (error: unknown) => showCallErrorSnackbar(snackbar, error);
    eventEmitter.on('onCallError', show);
    return () => {
      eventEmitter.off('onCallError', show);
    };
  }, [eventEmitter, snackbar]);
}
