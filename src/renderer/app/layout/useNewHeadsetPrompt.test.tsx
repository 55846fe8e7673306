/*
 * Plays the plugging in of a docking station against a user store and checks that one answer
 * settles it. The devices come in two steps: the question opens on the first, and the answer is
 * given after the second. This shows that the answer works with the devices of its own moment, not
 * with those of the question.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { createUserStore, hideDialogComplete, updateDevices } from '@/renderer/store';
import { useNewHeadsetPrompt } from './useNewHeadsetPrompt';

/**
 * The hook's search compares name and type and skips default devices, hence the shared name and
 * the false.
 */
const device = (groupId: string, type: AudioDevice['type']): AudioDevice => ({
  id: `${groupId}-${type}`,
  groupId,
  name: groupId,
  type,
  default: false,
});

test('a docking station that brings several devices is asked about once', () => {
  const store = createUserStore('headset');
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const builtIn = [device('Built-in', 'input'), device('Built-in', 'output')];
  store.dispatch(updateDevices(builtIn));
  renderHook(useNewHeadsetPrompt, { wrapper });
  expect(store.getState().dialog.confirmDialog).toBeNull();

  const jet = [device('Jet', 'input'), device('Jet', 'output')];
  // The system reports them one after the other.
  act(() => void store.dispatch(updateDevices([...builtIn, jet[0]!])));
  act(() => void store.dispatch(updateDevices([...builtIn, ...jet, device('Screen', 'output')])));
  const question = store.getState().dialog.confirmDialog;
  // Answer and closing share one act, so the hook next runs with both in the store.
  act(() => {
    question?.params.onAction(false);
    store.dispatch(hideDialogComplete('confirm'));
  });
  const { dialog, settings } = store.getState();
  // Screen was there at the answer too, so it counts as known and brings no second question.
  expect(dialog.confirmDialog).toBeNull();
  // Jet's output came after the question had opened, yet it is preferred as well.
  expect([settings.preferredInputDevice, settings.preferredOutputDevice]).toEqual(jet);
});
