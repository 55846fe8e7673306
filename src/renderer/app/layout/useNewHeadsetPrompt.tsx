import { useEffect } from 'react';
import { k, t, translateWithNodes } from '@/i18n';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import {
  addKnownDevices,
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
    const [found, ...others] = isFree ? findNewDevices(devices, knownDevices) : [];
    if (!found) return;
    const isFromGroup = ({ groupId }: AudioDevice) => groupId === found.groupId;
    const group = devices.filter(isFromGroup);
    // A docking station brings several at once, which is worth one question.
    dispatch(addKnownDevices(others.filter((device) => !isFromGroup(device))));
    const remember = () => dispatch(addKnownDevices(group));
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
      onAction: () => {
        const input = group.find(({ type }) => type === 'input');
        const output = group.find(({ type }) => type === 'output');
        if (input) dispatch(setPreferredInputDevice(input));
        if (output) dispatch(setPreferredOutputDevice(output));
        remember();
      },
      onCancel: remember,
    });
  }, [devices, knownDevices, isFree, dispatch, askToConfirm]);
}

/** Ids change from run to run, so a device is known by its name and kind. */
export const findNewDevices = (devices: AudioDevice[], knownDevices: AudioDevice[]): AudioDevice[] =>
  devices.filter(
    (device) =>
      !device.default && !knownDevices.some(({ name, type }) => name === device.name && type === device.type),
  );
