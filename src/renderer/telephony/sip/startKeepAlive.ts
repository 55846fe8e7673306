import type { URI, UserAgent } from 'sip.js';

/** Answers that the SIP core makes up when the server is silent or the socket is gone. */
const FAILURES = [408, 503];

/** Asks the registrar for a sign of life at the interval, until one stays out. Returns how to stop. */
export function startKeepAlive(userAgent: UserAgent, intervalMs: number, onFailure: () => void): () => void {
  const own = userAgent.configuration.uri;
  const registrar: URI = own.clone();
  registrar.user = undefined;
  let timer: ReturnType<typeof setTimeout>;
  let isStopped = false;

  const scheduleNext = () => {
    timer = setTimeout(() => {
      const core = userAgent.userAgentCore;
      const onAnswer = (statusCode?: number) => {
        if (isStopped) return;
        if (statusCode && FAILURES.includes(statusCode)) onFailure();
        else scheduleNext();
      };
      core.request(core.makeOutgoingRequestMessage('OPTIONS', registrar, own, own, {}), {
        onAccept: () => onAnswer(),
        onReject: ({ message }) => onAnswer(message.statusCode),
      });
    }, intervalMs);
  };

  scheduleNext();
  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}
