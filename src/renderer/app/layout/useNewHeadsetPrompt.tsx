import { useEffect } from 'react';
import { k, t, translateWithNodes } from '@/i18n';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import {
  type AppDispatch,
  addKnownDevices,
  type RootState,
  setPreferredInputDevice,
  setPreferredOutputDevice,
  useAppDispatch,
  useDialogState,
  useSettingsState,
} from '@/renderer/store';
import { useConfirmDialog } from '@/renderer/ui';

/** Offers to use a headset that has just been plugged in. */
export function useNewHeadsetPrompt(): void {
  const { devices, knownDevices } = useSettingsState();
  const { currentDialog, confirmDialog } = useDialogState();
  const dispatch = useAppDispatch();
  const askToConfirm = useConfirmDialog();
  const isFree = currentDialog === null && confirmDialog === null;

  useEffect(() => {
    const found = isFree && findNewDevice(devices, knownDevices);
    if (!found) return;
    const isInput = found.type === 'input';
    const kind = isInput
      ? k.global_confirmdialog_headset_text_deviceType_input
      : k.global_confirmdialog_headset_text_deviceType_output;
    askToConfirm({
      text: (
        <>
          {translateWithNodes(
            k.global_confirmdialog_headset_text,
            t(kind),
            <strong key="name">{found.name}</strong>,
          )}
        </>
      ),
      actionLabel: t(k.global_confirmdialog_headset_primary_button_label),
      cancelLabel: t(k.global_confirmdialog_headset_secondary_button_label),
      onAction: () => dispatch(answer(found, true)),
      onCancel: () => dispatch(answer(found, false)),
    });
  }, [devices, knownDevices, isFree, dispatch, askToConfirm]);
}

/**
 * A docking station brings several devices, and the system reports them bit by bit. All that are there by the time of
 * the answer count as known, so that it is one question.
 */
const answer =
  ({ groupId }: AudioDevice, isWanted: boolean) =>
  (dispatch: AppDispatch, getState: () => RootState): void => {
    const { devices } = getState().settings;
    const find = (type: AudioDevice['type']) =>
      devices.find((device) => device.groupId === groupId && device.type === type);
    const [input, output] = [find('input'), find('output')];
    if (isWanted && input) dispatch(setPreferredInputDevice(input));
    if (isWanted && output) dispatch(setPreferredOutputDevice(output));
    dispatch(addKnownDevices(devices));
  };

/**
 * Ids change from run to run, so a device is known by its name and kind. None is new while none is known: another window
 * of the user that has just started may not have listed them yet.
 */
export const findNewDevice = (
  devices: AudioDevice[],
  knownDevices: AudioDevice[],
): AudioDevice | undefined =>
  knownDevices.length === 0
    ? undefined
    : devices.find(
        (device) =>
          !device.default &&
          !knownDevices.some(({ name, type }) => name === device.name && type === device.type),
      );
