import { amplitudeTrack } from '@/renderer/core/analytics';

type ClosedBy = 'KEYBOARD_SHORTCUT' | 'CLOSE_BUTTON' | 'ESCAPE_SHORTCUT' | 'BACKGROUND' | 'CALL_STARTED';

export const trackOmnibarClosed = (closedBy: ClosedBy) =>
  amplitudeTrack({ name: 'Omnibar Closed', properties: { closed_by: closedBy } });
