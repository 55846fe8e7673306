import { holdInThisWindow, isHeldInAnyWindow } from '@/renderer/core/windowLocks';

// All windows share the unsent logs. The one in which a log is still being edited holds a lock, so no other sends it.
const lockOf = (sessionId: string) => `call-log-${sessionId}` as const;

export const markEditedInThisWindow = (sessionId: string) => holdInThisWindow(lockOf(sessionId));
export const isEditedInAnyWindow = (sessionId: string) => isHeldInAnyWindow(lockOf(sessionId));
