/*
 * Tests the call card through CallOverlay, with a real user store and fake user and snackbar
 * contexts. A test renders a call built from fixture changes, finds the controls by role and name,
 * and checks the page, the spies or the store. Nothing here moves the call on by itself: where a
 * later state matters, the test passes it in with a rerender.
 */
import { act, createEvent, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Provider } from 'react-redux';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { ChannelDocumentSchema } from '@/renderer/data';
import {
  type CurrentUser,
  CurrentUserContext,
  createUserStore,
  loadChannels,
  setAutoSwitchedToPersonalChannel,
} from '@/renderer/store';
import {
  CallError,
  CallErrorCode,
  conciergeCallControls,
  defaultCallControls,
  RecordingState,
} from '@/renderer/telephony/vocabulary';
import { NotificationTone, SnackbarContext } from '@/renderer/ui';
import { type CallChanges, createCall, createParty, createTarget, marlene } from '../callFixtures';
import { CallOverlay } from './CallOverlay';

const user = {
  id: 'lena',
  webUserId: 'w101',
  skipRecordingConsent: true,
  getPhoneNumberRegion: () => 'DE',
  getPlan: () => ({}),
} as CurrentUser;
const showSnackbar = vi.fn(() => '');
let store: ReturnType<typeof createUserStore>;

// The store is new for each test, but localStorage and the shared spy outlive one, so they are
// cleared by hand.
beforeEach(() => {
  localStorage.clear();
  store = createUserStore('lena');
  showSnackbar.mockClear();
});

/**
 * Renders a call and returns change, which redraws the same tree with another call. Changes are
 * laid over those given to show, not over an earlier change, and only one level deep: passing
 * actions replaces the whole actions object that show was given.
 */
function show(changes: CallChanges = {}) {
  const draw = (call = createCall(changes)) => (
    <Provider store={store}>
      <CurrentUserContext value={user}>
        <SnackbarContext value={{ showSnackbar, closeSnackbar: () => {} }}>
          <CallOverlay activeCall={call} />
        </SnackbarContext>
      </CurrentUserContext>
    </Provider>
  );
  const { rerender } = render(draw());
  return { change: (next: CallChanges) => rerender(draw(createCall({ ...changes, ...next }))) };
}
const button = (name: string | RegExp) => screen.getByRole('button', { name });
/**
 * The question is read from the store, so no dialog has to be rendered for it.
 */
const getConfirm = () => store.getState().dialog.confirmDialog?.params;

test('whoever joins is in sight, however far a low window has scrolled the card', () => {
  const { change } = show();
  const card = screen.getByRole('region');
  card.scrollTop = 50;
  // The scroll reset depends on the number of participants, so the change has to alter that
  // number.
  change({ participants: [createParty(), createTarget()] });
  expect(card.scrollTop).toBe(0);
});

describe('dial pad', () => {
  const sendDTMF = vi.fn();
  beforeEach(() => void sendDTMF.mockClear());
  const openPad = () => {
    // A click by fireEvent moves no focus, unlike a real one, and the pad can only give back a
    // focus that the button had before.
    button('Dialpad').focus();
    fireEvent.click(button('Dialpad'));
    return screen.getByRole('textbox', { name: 'Dialed digits' });
  };

  test('digits typed faster than the call follows all go out, one by one', async () => {
    show({ actions: { dtmf: '9', sendDTMF } });
    openPad();
    await userEvent.keyboard('12');
    fireEvent.click(button('Dial #'));
    // The call goes on reporting '9' all the time, so each entry has to build on what was typed
    // before and not on the call: '9' becomes '91', then '912', then '912#'.
    expect(sendDTMF.mock.calls.flat()).toEqual(['91', '912', '912#']);
  });

  // A paste goes out whole or not at all: '12#' is sent as three growing entries, while the 'a' in
  // '12a' or the '+' in '+49' stops the digits beside it too.
  test.each([
    ['12#', ['1', '12', '12#']],
    ['12a', []],
    ['+49', []],
  ])('pasting %s', (text, sent) => {
    show({ actions: { sendDTMF } });
    fireEvent.paste(openPad(), { clipboardData: { getData: () => text } });
    expect(sendDTMF.mock.calls.flat()).toEqual(sent);
  });

  test('shows the end of a long entry and gives the focus back', async () => {
    show({ actions: { dtmf: '123456789012345', sendDTMF } });
    const field = openPad() as HTMLInputElement;
    // Of the fifteen digits the last fourteen stay visible, after three dots.
    expect(field.value).toBe('...23456789012345');
    await userEvent.keyboard('{Backspace}{Escape}');
    // Backspace must send nothing, as a tone that has gone out can't be taken back.
    expect(sendDTMF).not.toHaveBeenCalled();
    expect(document.activeElement).toBe(button('Dialpad'));
  });
});

describe('recording', () => {
  test('runs one request at a time, then counts and stops', async () => {
    let finish = () => {};
    // The promise stays open until finish is called, so that the second click arrives while the
    // first request is still pending.
    const startRecording = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    const stopRecording = vi.fn(async () => {});
    const { change } = show({ actions: { startRecording, stopRecording } });
    fireEvent.click(button('Record'));
    fireEvent.click(button('Record'));
    expect(startRecording).toHaveBeenCalledOnce();
    await act(async () => finish());

    change({ actions: { recordingState: RecordingState.Recording, stopRecording } });
    fireEvent.click(button('Stop 00:00'));
    expect(stopRecording).toHaveBeenCalledOnce();
    // The call still reports that it is recording, so the new label comes from the click itself
    // and not from a change of the call.
    expect(button('Saving...').getAttribute('aria-disabled')).toBe('true');
  });

  test('a refusal is told and leaves the button as it was', async () => {
    const refusal = new CallError(CallErrorCode.RECORDING_START_FAILED, 'refused');
    show({ actions: { startRecording: () => Promise.reject(refusal) } });
    // The awaited act lets the rejection be handled and rendered before the checks run.
    await act(async () => void fireEvent.click(button('Record')));
    expect(showSnackbar).toHaveBeenCalledWith(
      'The recording could not be started.',
      NotificationTone.CRITICAL,
      expect.anything(),
    );
    // This is a check as well: getByRole throws when no button has that name.
    button('Record');
  });
});

describe('cancelling a transfer', () => {
  const transfer = { transferId: '1', type: 'zel' } as const;
  const stopWarmTransfer = vi.fn(async () => {});
  const common = { transfer, allowedActions: conciergeCallControls, actions: { stopWarmTransfer } };
  beforeEach(() => void stopWarmTransfer.mockClear());

  test('asks first when that ends the call with the first party', async () => {
    // isActiveLine decides whom cancelling cuts off. Here the target is the one on hold, so it
    // would hit the first party, and the user is asked. Without a contact the question names the
    // target by number.
    show({ ...common, participants: [createParty(), createTarget({ isActiveLine: false, contact: null })] });
    fireEvent.click(button('Cancel'));
    expect(stopWarmTransfer).not.toHaveBeenCalled();
    expect(getConfirm()?.text).toBe(
      'Are you sure you want to end the call with Marlene Voss and continue with 0221 4710284?',
    );
    // Runs the question's own action in place of the user's answer; only that may send the
    // request.
    await getConfirm()?.onAction(false);
    expect(stopWarmTransfer).toHaveBeenCalledOnce();
  });

  test('ends the call with the target at once', () => {
    show({ ...common, participants: [createParty({ isActiveLine: false }), createTarget()] });
    fireEvent.click(button('Cancel'));
    expect(stopWarmTransfer).toHaveBeenCalledOnce();
  });

  test('with a double-click holds nobody, though Hold has taken the place of the button', async () => {
    const hold = vi.fn(async () => {});
    const { change } = show({
      ...common,
      participants: [createParty({ isActiveLine: false }), createTarget()],
    });
    await userEvent.click(button('Cancel'));
    // The rerender puts Hold where Cancel was, between the two presses of the double-click. These
    // actions replace the earlier ones, so the spy for hold is the one that counts.
    change({
      transfer: undefined,
      allowedActions: defaultCallControls,
      participants: [createParty()],
      actions: { hold },
    });
    // A browser sends the second press to whatever is under the pointer by then, with a detail of
    // 2, so the event is built by hand and aimed at the new button.
    const second = createEvent.mouseDown(button('Hold'), { detail: 2 });
    // However long the test has taken.
    Object.defineProperty(second, 'timeStamp', { value: 0 });
    // Press and click are both sent, because the click that follows the press must have no effect
    // either.
    fireEvent(button('Hold'), second);
    fireEvent.click(button('Hold'), { detail: 2 });
    expect(hold).not.toHaveBeenCalled();
  });
});

test('who is held is said by name, also when it isn’t the one the call began with, until the call ends', () => {
  // The target is the only participant, and the first party remains just as initialParticipant. A
  // name taken from there would be the wrong one.
  const target = createTarget({ isActiveLine: false });
  const { change } = show({
    participants: [target],
    initialParticipant: createParty({ isActiveLine: false }),
  });
  expect(screen.getByRole('alert').textContent).toBe('Dr. Benjamin Großkreutz-Hohenfels, Hold');
  change({ state: 'Terminated' });
  expect(screen.queryByText('Hold')).toBeNull();
});

test('who else waits is said by name, and that they are gone', () => {
  const handOver: CallChanges = {
    direction: 'INCOMING',
    allowedActions: [],
    participants: [createParty({ isActiveLine: false }), createTarget()],
  };
  const { change } = show({ ...handOver, state: 'Ringing' });
  // A function, since the text has to be read anew after each rerender.
  const announcement = () => screen.getByRole('alert').textContent;
  expect(announcement()).toMatch(/^Dr. Benjamin .+; Marlene Voss, Waiting$/);
  change({ ...handOver, state: 'Established' });
  expect(screen.getByText('Waiting').parentElement?.textContent).toBe('Marlene Voss, Waiting');
  // This change brings no state, so the 'Ringing' given to show applies again.
  change({ ...handOver, participants: [createTarget()] });
  // The semicolon sets off the person who waits, so a text without one proves that they are no
  // longer announced.
  expect(announcement()).toMatch(/^Dr. Benjamin [^;]+$/);
});

test('a target whose phone still rings when the caller gives up is shown as dialled', () => {
  // An empty establishedAt marks a phone that nobody has answered yet, even though the call as a
  // whole is an incoming one.
  const target = createParty({ establishedAt: null, wasInitialyTargetRole: true });
  show({ direction: 'INCOMING', participants: [target] });
  screen.getByText('Connecting…');
});

test('while the call is dialled, only hanging up is possible', () => {
  const terminate = vi.fn(async () => {});
  const hold = vi.fn(async () => {});
  show({
    state: 'Ringing',
    participants: [createParty({ establishedAt: null })],
    terminate,
    actions: { hold },
  });
  // Hold is still in the page, or the query would throw, but clicking it must do nothing: the
  // counts below are 0 for hold and 1 for terminate.
  fireEvent.click(button('Hold'));
  fireEvent.click(button('Hangup call'));
  expect([hold.mock.calls.length, terminate.mock.calls.length]).toEqual([0, 1]);
});

// The flag in the store is set in all three rows, so the outcome hangs on the call: it has to be
// outgoing and also run in the personal channel.
test.each([
  ['own', 'OUTGOING', true],
  ['own', 'INCOMING', false],
  ['sales', 'OUTGOING', false],
] as const)(
  'the move of a call to the personal channel is told only of that call: %s, %s',
  (channelId, direction, isTold) => {
    const own = {
      type: 'private',
      name: 'Own',
      members: [],
      phoneNumbers: [],
      senderNumbers: { w101: '4940111111' },
    };
    // Only 'own' is loaded, so the call in 'sales' belongs to a channel that the account doesn't
    // know.
    const channels = [{ ...ChannelDocumentSchema.parse(own), id: 'own' }];
    store.dispatch(loadChannels({ channels, hasContactCenterAnalytics: false }));
    store.dispatch(setAutoSwitchedToPersonalChannel(true));
    show({ direction, inboxEventIdentifier: { accountId: '1', channelId, docId: 'session' } });
    expect(screen.queryByText(/Sender automatically changed to/) !== null).toBe(isTold);
  },
);

test.each([
  ['https://crm.example/1', 1],
  ['javascript:alert(1)', 0],
])('of a contact’s link only a web address is offered: %s', async (contactUrl, count) => {
  show({ participants: [createParty({ contact: { ...marlene, contactUrl } })] });
  await userEvent.click(button(/^Marlene Voss/));
  // Waits for an entry that is there in both cases. Without it, a count of 0 could just mean that
  // the menu had not opened yet.
  await screen.findByRole('menuitem', { name: 'Copy phone number' });
  expect(screen.queryAllByRole('menuitem', { name: /Open in/ })).toHaveLength(count);
});
