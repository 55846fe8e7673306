import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureDorixClient, type SupportedIntegration } from '@/renderer/data';
import {
  type AppStore,
  callLogEvents,
  createUserStore,
  editNote,
  loadGrantedFeatures,
  type SlideOverRequest,
  selectEntitiesInCall,
  setCurrentSlideover,
  setHasChanges,
} from '..';

const eventDetail = (docId: string): SlideOverRequest => ({
  type: 'inboxEventDetail',
  // Without an account there is no stored event to read before a push.
  params: { inboxEventIdentifier: { accountId: '', channelId: 'c1', docId }, owner: 'w1' },
});
const callLog = (sessionId: string, autoClose: boolean) =>
  ({
    type: 'callLogging',
    params: {
      config: { autoClose, logOnClose: autoClose },
      callLogIdentifier: { accountId: '', channelId: 'c1', sessionId },
    },
  }) as SlideOverRequest;
const contact = { type: 'contactEdit', params: { id: 'HUBSPOT_1' } } satisfies SlideOverRequest;

let store: AppStore;
let drafts: Record<string, unknown>[];
let isPlatformDown: boolean;

beforeEach(() => {
  localStorage.clear();
  store = createUserStore('anna');
  drafts = [];
  isPlatformDown = false;
  configureDorixClient({ baseUrl: 'https://platform.test', headers: async () => ({}) });
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    if (isPlatformDown) return new Response('down', { status: 503 });
    drafts.push(JSON.parse(body));
    return new Response('');
  });
});
afterEach(() => vi.unstubAllGlobals());

const open = (request: SlideOverRequest) => store.dispatch(setCurrentSlideover(request));
const shown = () => store.getState().slideover.currentSlideover;
const confirm = () => store.getState().dialog.confirmDialog?.params;
const editOpenEvent = () => {
  store.dispatch(editNote({ note: '<p>Call back</p>' }));
  store.dispatch(setHasChanges({ field: 'note', hasChanges: true }));
};

test('a change of slide-over passes at once while nothing would be lost', () => {
  for (const request of [eventDetail('s1'), eventDetail('s2'), contact, callLog('s3', false), contact]) {
    open(request);
    expect(shown()).toEqual(request);
  }
  open(callLog('s3', true));
  open(callLog('s4', true));
  expect(store.getState().callLogging.callLogIdentifier.sessionId).toBe('s4');
  expect(confirm()).toBeUndefined();
});

test('discarding an edited event opens the next one with a fresh call log', () => {
  open(eventDetail('s1'));
  editOpenEvent();
  open(eventDetail('s2'));
  expect(shown()).toEqual(eventDetail('s1'));
  expect(confirm()).toMatchObject({ cancelLabel: 'Discard' });

  confirm()!.onCancel!();
  expect(shown()).toEqual(eventDetail('s2'));
  expect(store.getState().callLogging).toMatchObject({
    callLogIdentifier: { sessionId: 's2', owner: 'w1' },
    note: null,
    hasChanges: false,
  });
  expect(drafts).toEqual([]);
});

test('going on editing keeps the call log open and drops the other request', () => {
  open(callLog('s1', true));
  open(contact);
  expect(confirm()).toMatchObject({ cancelLabel: 'Continue editing' });
  confirm()!.onCancel!();
  expect(shown()).toEqual(callLog('s1', true));
});

test('saving pushes what the user wrote, then goes on', async () => {
  const entity = { id: '7', type: 'deals', source: 'HUBSPOT' } as const;
  const supportedIntegrations = [{ name: 'HUBSPOT' }] as SupportedIntegration[];
  store.dispatch(loadGrantedFeatures({ grants: { CALL_EVENT: ['HUBSPOT'] }, supportedIntegrations }));
  open(eventDetail('s1'));
  store.dispatch(selectEntitiesInCall({ selectedEntities: [entity, { ...entity, id: '8', logId: 'l8' }] }));
  editOpenEvent();
  open(contact);
  expect(confirm()!.text).toContain('HubSpot');

  await confirm()!.onAction(false);
  expect(drafts).toEqual([
    {
      correlationAttributes: { sessionId: 's1', channelId: 'c1' },
      note: '<p>Call back</p>',
      integrationEntities: [entity],
      loggedIntegrationEntities: [{ ...entity, id: '8', logId: 'l8' }],
      readyToSend: true,
    },
  ]);
  expect(shown()).toEqual(contact);
});

test('a push that fails keeps slide-over and note, and says so', async () => {
  const onPushFailed = vi.fn();
  callLogEvents.once('onPushFailed', onPushFailed);
  open(eventDetail('s1'));
  editOpenEvent();
  open(contact);

  isPlatformDown = true;
  await expect(confirm()!.onAction(false)).rejects.toThrow();
  expect(shown()).toEqual(eventDetail('s1'));
  expect(store.getState().callLogging).toMatchObject({
    hasChanges: true,
    note: { content: '<p>Call back</p>' },
  });
  expect(onPushFailed).toHaveBeenCalledOnce();
});
