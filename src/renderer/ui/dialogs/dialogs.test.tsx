/*
 * Runs the dialog routes with a real user store and a memory router, so that the tests can compare
 * three things that have to agree: the path, the store's dialog state and the dialog on screen.
 * The views are registered once for the whole module, while start() gives each test its own store
 * and router and returns helpers that dispatch requests. Dialogs load and close asynchronously, so
 * the tests wait for one by its accessible name, or until none is left, before they look at the
 * path or the focus.
 */
import { act, createEvent, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { StrictMode } from 'react';
import { Provider } from 'react-redux';
import { createMemoryRouter, RouterProvider, useLocation, useNavigate } from 'react-router';
import { expect, test, vi } from 'vitest';
import {
  type ConfirmDialogParams,
  createUserStore,
  hideDialogStart,
  type RoutedDialogType,
  showDialog,
  useDialogState,
} from '@/renderer/store';
import { DialogRoutes } from './DialogRoutes';
import { DialogShell } from './DialogShell';
import { buildDialogRequestPath, withOpenDialogPath } from './dialogPaths';
import { type DialogViewProps, dialogViews } from './dialogViews';
import { useDialogTitleId } from './useDialogTitleId';

/**
 * Called in each render of TestDialog. It does nothing until a test gives it an implementation
 * that throws, which crashes the view.
 */
const crash = vi.fn();

type TestDialogProps = DialogViewProps & {
  type: RoutedDialogType;
  canCancel?: boolean;
};

/**
 * Its field takes the focus by itself on mounting. Done closes at once through the router's
 * closeDialog, without the closing phase that Escape goes through; Done later calls the same
 * function after 50 ms, when the dialog may have been replaced.
 */
function TestDialog({ type, closeDialog, canCancel }: TestDialogProps) {
  const { search } = useLocation();
  crash();
  return (
    <DialogShell type={type} animatingOut={useDialogState().isAnimatingOut === type} canCancel={canCancel}>
      <Title text={type} />
      <output>{search}</output>
      <input ref={(input) => input?.focus()} aria-label="Search" />
      <button type="button" onClick={closeDialog}>
        Done
      </button>
      <button type="button" onClick={() => setTimeout(closeDialog, 50)}>
        Done later
      </button>
    </DialogShell>
  );
}
/**
 * A component of its own, because the title id comes from a context that DialogShell provides to
 * its children, and TestDialog itself stands outside it.
 */
const Title = ({ text }: { text: string }) => <h2 id={useDialogTitleId()}>{text}</h2>;

const Settings = (props: DialogViewProps) => <TestDialog {...props} type="settings" />;
const Favorites = (props: DialogViewProps) => <TestDialog {...props} type="favorites" />;
const Wizard = (props: DialogViewProps) => <TestDialog {...props} type="call-log-config" canCancel={false} />;
dialogViews.register({
  settings: async () => Settings,
  favorites: async () => Favorites,
  'call-log-config': async () => Wizard,
  // Never settles, which keeps this dialog in its loading state.
  intro: () => new Promise(() => {}),
});

function Page() {
  // DialogRoutes gives the page a location without the dialog part, and puts the full path into
  // state.pathWithDialog.
  const { pathname, state } = useLocation();
  const navigate = useNavigate();
  return (
    <>
      <p>{`Page ${pathname}`}</p>
      <input aria-label="Draft" />
      <button type="button" onClick={() => navigate(withOpenDialogPath(state.pathWithDialog, '/main/b'))}>
        Next page
      </button>
    </>
  );
}

function start(path = '/main/a') {
  const store = createUserStore('dialogs');
  const router = createMemoryRouter(
    [
      {
        path: '/main/*',
        element: (
          <DialogRoutes path="/main">
            <Page />
          </DialogRoutes>
        ),
      },
    ],
    { initialEntries: [path] },
  );
  // StrictMode runs each effect's setup, cleanup and setup again on mounting, so the dialogs'
  // effects have to bear repetition.
  render(
    <StrictMode>
      <Provider store={store}>
        <RouterProvider router={router} />
      </Provider>
    </StrictMode>,
  );
  return {
    store,
    router,
    // Reads the router and not the screen, so it can be ahead of what is rendered.
    path: () => router.state.location.pathname,
    show: (type: RoutedDialogType) => act(() => store.dispatch(showDialog({ type }))),
    confirm: (params: Partial<ConfirmDialogParams> = {}) =>
      act(() =>
        store.dispatch(
          showDialog({ type: 'confirm', params: { text: 'Really?', onAction: () => {}, ...params } }),
        ),
      ),
  };
}

/**
 * The promise runs its executor at once, so both functions are the real ones by the time they are
 * returned.
 */
function createSlowAction() {
  let succeed = () => {};
  let fail = () => {};
  const promise = new Promise<void>((resolve, reject) => {
    succeed = resolve;
    fail = () => reject(new Error('refused'));
  });
  return { promise, succeed, fail };
}

const dialog = (name: string) => screen.findByRole('dialog', { name });
/** Until then it doesn't hear the keyboard. */
const focusedDialog = async (name: string) => {
  const shown = await dialog(name);
  await waitFor(() => expect(shown.contains(document.activeElement)).toBe(true));
};
const noDialog = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

// In the first row the plus becomes %2B, and the empty channelId and undefined searchType are
// dropped. In the second the open favorites part is cut off before settings is added, and the
// empty query still leaves its question mark.
test.each([
  ['/main/contacts', 'add-to-contact', '/main/contacts/dialogs/add-to-contact?phoneNumber=%2B49221'],
  ['/main/c1/inbox/dialogs/favorites', 'settings', '/main/c1/inbox/dialogs/settings/integrations?'],
] as const)('a request on %s has a path of its own', (page, type, expected) => {
  const isSettings = type === 'settings';
  expect(
    buildDialogRequestPath(page, {
      type,
      subPath: isSettings ? 'integrations' : undefined,
      params: isSettings ? undefined : { phoneNumber: '+49221', channelId: '', searchType: undefined },
    }),
  ).toBe(expected);
});

test('a double click that closes a dialog changes nothing on the page', async () => {
  const app = start();
  app.show('settings');
  await dialog('settings');
  await userEvent.click(screen.getByText('Done'));
  await noDialog();
  const link = screen.getByText('Next page');
  // A detail of 2 marks the second half of a double click: the first half closed the dialog, and
  // this one lands on the page that lay below.
  const second = createEvent.mouseDown(link, { detail: 2 });
  // However long the test has taken.
  Object.defineProperty(second, 'timeStamp', { value: 0 });
  fireEvent(link, second);
  fireEvent.click(link, { detail: 2 });
  expect(app.path()).toBe('/main/a');
  // An ordinary click must still get through afterwards.
  await userEvent.click(link);
  await waitFor(() => expect(app.path()).toBe('/main/b'));
});

test('a dialog opens above the page, closes on Escape and leaves the page as it was', async () => {
  // A colon would begin a parameter in a route pattern. DialogRoutes puts a placeholder in the
  // place of each segment, as in /:page1 for /main/a, so such a path has to match too.
  const app = start('/main/a b/+49:1');
  await userEvent.type(screen.getByLabelText('Draft'), 'unsent');
  app.show('favorites');
  await dialog('favorites');
  expect(app.path()).toMatch(/\/dialogs\/favorites$/);

  await userEvent.keyboard('{Escape}');
  await noDialog();
  expect(app.path()).not.toContain('dialogs');
  // The text survives only if the page has stayed mounted all the while.
  expect(screen.getByLabelText('Draft')).toHaveProperty('value', 'unsent');
  expect(document.activeElement).toBe(screen.getByLabelText('Draft'));
  expect(app.store.getState().dialog.currentDialog).toBeNull();
});

test('a question whose opener is deleted doesn’t lead the focus back to an earlier opener', async () => {
  const app = start();
  const opener = document.body.appendChild(document.createElement('button'));
  // The first round leaves Draft behind as an earlier opener. The second removes its own opener
  // while the question is still open.
  for (const control of [screen.getByLabelText('Draft'), opener]) {
    control.focus();
    app.confirm();
    await focusedDialog('Confirmation');
    if (control === opener) opener.remove();
    await userEvent.keyboard('{Escape}');
    await noDialog();
  }
  // Draft is still on the page, so a fallback to the earlier opener would show here.
  expect(document.activeElement).toBe(document.body);
});

test('Escape takes back a dialog that is still loading', async () => {
  const app = start();
  app.show('intro');
  // The path changes with the request and doesn't wait for the view.
  expect(app.path()).toBe('/main/a/dialogs/intro');
  await userEvent.keyboard('{Escape}');
  expect(app.path()).toBe('/main/a');
});

test('a dialog opened by its path alone closes, and stays open while the page below changes', async () => {
  const app = start('/main/a/dialogs/settings/phone?x=1');
  await dialog('settings');
  expect(screen.getByText('?x=1')).toBeDefined();
  // Nobody dispatched a request here. The entry comes from recordOpenDialog, which is given the
  // type alone, so it has no subPath.
  expect(app.store.getState().dialog.currentDialog).toEqual({ type: 'settings' });
  act(() => screen.getByText('Next page').click());
  await screen.findByText('Page /main/b');
  // withOpenDialogPath has added /dialogs/settings/phone to /main/b.
  expect(app.path()).toBe('/main/b/dialogs/settings/phone');

  await userEvent.keyboard('{Escape}');
  await noDialog();
  // Closing leads to the page that is below now, not to the one the dialog was opened on.
  expect(app.path()).toBe('/main/b');
  expect(app.store.getState().dialog.currentDialog).toBeNull();
});

test('a dialog that has nothing to show counts as closed', async () => {
  const app = start();
  // No view is registered for this type, so DialogRoutes falls back to MissingDialog, which closes
  // itself in an effect.
  app.show('omnibar');
  await waitFor(() => expect(app.path()).toBe('/main/a'));
  expect(app.store.getState().dialog.currentDialog).toBeNull();
});

test('asked for again while it closes, a dialog opens again', async () => {
  const app = start();
  app.show('favorites');
  await dialog('favorites');
  act(() => {
    app.store.dispatch(hideDialogStart('favorites'));
  });
  app.show('favorites');
  // Gives a late end of the first closing time to arrive; it must not take the reopened dialog
  // away.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(await dialog('favorites')).toBeDefined();
  expect(app.path()).toBe('/main/a/dialogs/favorites');
});

test('a confirm that opens while another dialog closes does not bring that one back', async () => {
  const app = start();
  app.show('favorites');
  await dialog('favorites');
  act(() => {
    app.store.dispatch(hideDialogStart('favorites'));
  });
  // A confirm has no path of its own, so the path still has to lose its favorites part.
  app.confirm();
  await waitFor(() => expect(app.path()).toBe('/main/a'));
  await dialog('Confirmation');
});

test('the back button leaves a dialog for good', async () => {
  const app = start();
  app.show('settings');
  await dialog('settings');
  // Back doesn't ask the store. The navigation effect has to notice that the shown type has gone
  // and report it as hidden.
  await act(() => app.router.navigate(-1));
  await noDialog();
  expect(app.store.getState().dialog.currentDialog).toBeNull();
  expect(app.path()).toBe('/main/a');
});

test('after a closed dialog, Back leads past its steps to the page before', async () => {
  const app = start('/main/b');
  await act(() => app.router.navigate('/main/a'));
  app.show('settings');
  await dialog('settings');
  // The history is now b, a, settings, settings/audio. Closing replaces the last entry with a,
  // which remembers the key of the first a, so a single Back has to cross settings and that a to
  // reach b.
  await act(() => app.router.navigate('/main/a/dialogs/settings/audio'));
  await userEvent.keyboard('{Escape}');
  await noDialog();
  // On a busy computer it has left the page before its step has left the history.
  await waitFor(() => expect(app.path()).toBe('/main/a'));
  const shown: unknown[] = [];
  // Records at each router update whether a dialog is on screen, as the steps that are crossed
  // must not flash one.
  app.router.subscribe(() => shown.push(screen.queryByRole('dialog')));
  await act(() => app.router.navigate(-1));
  await waitFor(() => expect(app.path()).toBe('/main/b'));
  expect(new Set(shown)).toEqual(new Set([null]));
  expect(app.store.getState().dialog.currentDialog).toBeNull();

  // The crossed steps must not keep the next dialog from opening.
  app.show('favorites');
  await dialog('favorites');
});

test('a dialog that the back button has led to closes, and counts as closed', async () => {
  const app = start();
  app.show('settings');
  await dialog('settings');
  app.show('favorites');
  await dialog('favorites');
  // This step leads from one dialog to another and not from the page, so settings doesn't count as
  // left behind and shows again.
  await act(() => app.router.navigate(-1));
  await focusedDialog('settings');

  await userEvent.keyboard('{Escape}');
  await noDialog();
  expect(app.path()).toBe('/main/a');
  expect(app.store.getState().dialog.currentDialog).toBeNull();
});

test('a dialog without cancel closes by its own control only', async () => {
  const app = start();
  app.show('call-log-config');
  await dialog('call-log-config');
  // The dialog has to ignore this, as canCancel is false.
  await userEvent.keyboard('{Escape}');
  await userEvent.click(screen.getByText('Done'));
  await noDialog();
  expect(app.store.getState().dialog.currentDialog).toBeNull();
});

test('a dialog that has been replaced closes nothing any more', async () => {
  const app = start();
  app.show('favorites');
  await dialog('favorites');
  await userEvent.click(screen.getByText('Done later'));
  app.show('settings');
  // Outlasts the 50 ms of Done later. By then the favorites view is unmounted, and its closeDialog
  // must do nothing.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await dialog('settings');
  expect(app.path()).toBe('/main/a/dialogs/settings');
});

test('a dialog that takes the place of another has the focus in its field, and leads back to where that was opened', async () => {
  const app = start();
  screen.getByText('Next page').focus();
  // The second time its view is there at once.
  for (const type of ['settings', 'favorites', 'settings'] as const) {
    app.show(type);
    await focusedDialog(type);
  }
  // Lets pending work finish, so that a late return of focus from a replaced dialog would show.
  await act(async () => {});
  expect(document.activeElement).toBe(screen.getByLabelText('Search'));
  await userEvent.keyboard('{Escape}');
  await noDialog();
  // The focus goes back to where it was before the first of the three, not to a control of a
  // replaced dialog.
  expect(document.activeElement).toBe(screen.getByText('Next page'));
});

test('after a crashed dialog the next one opens', async () => {
  // React logs errors that a boundary catches, and this keeps them out of the test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const app = start();
  crash.mockImplementation(() => {
    throw new Error('broken');
  });
  app.show('favorites');
  await waitFor(() => expect(crash).toHaveBeenCalled());
  // The error boundary closes the crashed dialog, which takes its part off the path.
  await waitFor(() => expect(app.path()).toBe('/main/a'));
  crash.mockReset();
  app.show('favorites');
  await dialog('favorites');
});

test('the confirm hands the checkbox to its action and waits for it', async () => {
  const app = start();
  const action = createSlowAction();
  const onAction = vi.fn(() => action.promise);
  const onCancel = vi.fn();
  app.confirm({ critical: true, checkboxLabel: 'Always', onAction, onCancel });

  // The checkbox comes before the buttons and so gets the first focus; the space key then ticks
  // it.
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('checkbox')));
  await userEvent.keyboard(' ');
  await userEvent.click(screen.getByRole('button', { name: 'Delete' }));
  // Neither this click nor the one on Cancel may have an effect while the action runs.
  await userEvent.click(screen.getByRole('button', { name: 'Loading Delete…' }));
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  expect(screen.getByRole('dialog')).toBeDefined();
  // A rejected action closes the dialog just as a fulfilled one does.
  await act(async () => action.fail());
  await noDialog();
  // One call, in spite of the second click, and with the tick handed over as true.
  expect(onAction.mock.calls).toEqual([[true]]);
  expect(onCancel).not.toHaveBeenCalled();
});

test('of action and cancel the first wins, and a late end leaves the next confirm alone', async () => {
  const app = start();
  const action = createSlowAction();
  const onCancel = vi.fn();
  app.confirm({ onAction: () => action.promise, onCancel });
  await userEvent.click(await screen.findByRole('button', { name: 'Confirm' }));
  // Escape hides the dialog though the action is still running, but the decision has been taken,
  // so onCancel stays uncalled.
  await userEvent.keyboard('{Escape}');
  await noDialog();
  expect(onCancel).not.toHaveBeenCalled();

  app.confirm({ title: 'The next one', onCancel });
  // The first action ends while the second confirm is shown. The hiding compares requests and
  // finds another one in place.
  await act(async () => action.succeed());
  await focusedDialog('The next one');
  await userEvent.keyboard('{Escape}');
  await noDialog();
  // The one call belongs to the second confirm.
  expect(onCancel).toHaveBeenCalledTimes(1);
});

test('a confirm above a dialog takes Escape alone', async () => {
  const app = start();
  app.show('settings');
  await dialog('settings');
  app.confirm();
  await focusedDialog('Confirmation');
  // Settings is open below, but its shell ignores a close while the store holds a confirm.
  await userEvent.keyboard('{Escape}');
  await waitFor(() => expect(app.store.getState().dialog.confirmDialog).toBeNull());
  await dialog('settings');
});
