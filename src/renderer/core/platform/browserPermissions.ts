import type { PermissionState } from './platform';

type SetPermission = (state: PermissionState) => void;

export const toPermission = (value: string): PermissionState =>
  value === 'granted' || value === 'denied' ? value : 'prompt';

/** Not every browser tells about the microphone; then it has to be asked for. */
export function checkMicrophonePermission(setPermission: SetPermission) {
  queryPermission('microphone').then(
    (status) => {
      setPermission(toPermission(status.state));
      status.addEventListener('change', () => setPermission(toPermission(status.state)));
    },
    () => setPermission('prompt'),
  );
}

/** Whether the user is asked no more. A permission for once doesn't count. */
export const isMicrophoneGranted = () =>
  queryPermission('microphone').then(
    ({ state }) => state === 'granted',
    () => false,
  );

export function checkNotificationPermission(setPermission: SetPermission) {
  if (!('Notification' in window)) return setPermission('denied');
  setPermission(toPermission(Notification.permission));
  queryPermission('notifications').then(
    (status) => status.addEventListener('change', () => setPermission(toPermission(status.state))),
    () => {},
  );
}

const queryPermission = async (name: string) => navigator.permissions.query({ name: name as PermissionName });
