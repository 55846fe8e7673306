import EventEmitter from 'eventemitter3';
import { useSyncExternalStore } from 'react';
import { z } from 'zod';
import { appLogger } from '../logging/loggers';
import { getCrmProxyOrigin, isEmbeddedInCti } from './environment';
import { parseOutsideNumber } from './parseOutsideNumber';

/** What the CRM's page around the frame may say. */
const CrmMessageSchema = z.lazy(() =>
  z.discriminatedUnion('type', [
    z.object({ type: z.literal('init'), payload: z.object({ integrationName: z.string() }) }),
    z.object({
      type: z.literal('call'),
      payload: z.object({
        phoneNumber: z.string().transform(parseOutsideNumber).pipe(z.string()),
        channelId: z.string().optional(),
        phoneId: z.string().optional(),
      }),
    }),
    z.object({
      type: z.literal('toggleChannelDialin'),
      payload: z.object({ channelId: z.string(), dialedIn: z.boolean() }),
    }),
    z.object({ type: z.literal('toggleDnd'), payload: z.object({ isDnd: z.boolean() }) }),
  ]),
);
type CrmMessage = z.output<typeof CrmMessageSchema>;
export type CrmCommands = {
  [Type in Exclude<CrmMessage['type'], 'init'>]: (
    payload: Extract<CrmMessage, { type: Type }>['payload'],
  ) => void;
};

export const crmFrameEvents = new EventEmitter<CrmCommands & { init: () => void }>();
let embeddedCrm: string | null = null;
const readyViews = new Set<string>();

/** Listens to the page around the frame. Does nothing outside a CRM's frame. */
export function connectCrmFrame(): void {
  if (!isEmbeddedInCti()) return;
  window.addEventListener('message', ({ source, origin, data }) => {
    if (source !== window.parent || origin !== getCrmProxyOrigin()) return;
    const message = CrmMessageSchema.safeParse(data);
    if (message.success) receive(message.data);
    else appLogger.warn('The CRM sent a message that the app does not accept');
  });
}

/** Tells the CRM that it may speak, once for each view: the setup needs its name, the main view follows its commands. */
export function tellCrmFrameReady(view: 'setup' | 'main'): void {
  if (!isEmbeddedInCti() || readyViews.has(view)) return;
  readyViews.add(view);
  window.parent.postMessage({ type: 'ready' }, getCrmProxyOrigin());
}

function receive(message: CrmMessage) {
  switch (message.type) {
    case 'init':
      embeddedCrm = message.payload.integrationName;
      crmFrameEvents.emit('init');
      break;
    case 'call':
      crmFrameEvents.emit('call', message.payload);
      break;
    case 'toggleChannelDialin':
      crmFrameEvents.emit('toggleChannelDialin', message.payload);
      break;
    case 'toggleDnd':
      crmFrameEvents.emit('toggleDnd', message.payload);
  }
}

/** The integration name of the CRM that the app runs in, once that CRM has said it. */
export const useEmbeddedCrm = (): string | null => useSyncExternalStore(followCrm, () => embeddedCrm);

const followCrm = (onChange: () => void) => {
  crmFrameEvents.on('init', onChange);
  return () => {
    crmFrameEvents.off('init', onChange);
  };
};
