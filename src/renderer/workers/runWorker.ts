import { appLogger } from '@/renderer/core/logging';
import { keepListening } from '@/renderer/core/waiting';

/**
 * Runs a worker until the returned function stops it. One whose script can't be loaded is replaced after growing
 * waits; `start` gets each of them, to tell it all that it has to do.
 */
export function runWorker<Answer>(
  create: () => Worker,
  start: (worker: Worker) => void,
  onAnswer: (answer: Answer) => void,
): () => void {
  return keepListening((_succeed, fail) => {
    const worker = create();
    worker.onmessage = ({ data }: MessageEvent<Answer>) => onAnswer(data);
    worker.onerror = (event) => {
      // Only what a running script has thrown comes with a message.
      if (event.message) return appLogger.error('A worker failed', event.message);
      appLogger.warn('Could not load the script of a worker');
      fail();
    };
    start(worker);
    return () => worker.terminate();
  });
}
