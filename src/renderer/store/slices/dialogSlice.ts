import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import EventEmitter from 'eventemitter3';
import type { ReactNode } from 'react';
import type { AppDispatch } from '../rootReducer';

/** The dialogs that have a path of their own. */
export const ROUTED_DIALOG_TYPES = [
  'settings',
  'zelpbx-migration-completed',
  'intro',
  'call-log-config',
  'omnibar',
  'call-rating',
  'feedback',
  'favorites',
  'add-to-contact',
] as const;
export type RoutedDialogType = (typeof ROUTED_DIALOG_TYPES)[number];
export type DialogType = RoutedDialogType | 'confirm';

export type ConfirmDialogParams = {
  title?: string;
  text: ReactNode;
  /** Shows a checkbox whose state the action receives. */
  checkboxLabel?: string;
  /** A promise keeps the dialog open, and busy, until it settles. */
  onAction: (checked: boolean) => unknown;
  actionLabel?: string;
  critical?: boolean;
  onCancel?: () => void;
  /** Runs in place of `onCancel` for Escape and the backdrop, where the cancel button gives something up. */
  onDismiss?: () => void;
  cancelLabel?: string;
};

export type ConfirmDialogRequest = { type: 'confirm'; subPath?: undefined; params: ConfirmDialogParams };
/** The values become the query of the dialog's path. */
export type RoutedDialogRequest = {
  type: RoutedDialogType;
  subPath?: string;
  params?: Record<string, string | undefined>;
};
export type DialogRequest = RoutedDialogRequest | ConfirmDialogRequest;

type DialogState = {
  confirmDialog: ConfirmDialogRequest | null;
  currentDialog: RoutedDialogRequest | null;
  isAnimatingOut: DialogType | null;
};

/** Handlers run inside a dispatch: they may navigate, but must neither read the store nor dispatch. */
export const dialogEvents = new EventEmitter<{
  onOpen: (request: RoutedDialogRequest) => void;
  onClose: () => void;
}>();

const initialState: DialogState = { confirmDialog: null, currentDialog: null, isAnimatingOut: null };

const dialogSlice = createSlice({
  name: 'dialog',
  // The requests hold callbacks and view elements, which the draft types would pick apart.
  initialState: initialState as DialogState,
  reducers: {
    showDialog: (state, { payload }: PayloadAction<DialogRequest>): DialogState => {
      const { confirmDialog, currentDialog } = state as DialogState;
      if (payload.type === 'confirm') return { confirmDialog: payload, currentDialog, isAnimatingOut: null };
      dialogEvents.emit('onOpen', payload);
      return { confirmDialog, currentDialog: payload, isAnimatingOut: null };
    },
    /** For a dialog that is open without a request, by its path alone. */
    recordOpenDialog(state, { payload: type }: PayloadAction<RoutedDialogType>) {
      state.currentDialog ??= { type };
    },
    hideDialogStart(state, { payload }: PayloadAction<DialogType>) {
      state.isAnimatingOut = payload;
    },
    hideDialogComplete(state, { payload }: PayloadAction<DialogType>) {
      if (state.isAnimatingOut === payload) state.isAnimatingOut = null;
      if (payload === 'confirm') {
        state.confirmDialog = null;
        return;
      }
      // A dialog may close before it is recorded.
      if (!state.currentDialog || state.currentDialog.type === payload) {
        state.currentDialog = null;
        dialogEvents.emit('onClose');
      }
    },
  },
});

export const dialogReducer = dialogSlice.reducer;
export const { showDialog, recordOpenDialog, hideDialogStart, hideDialogComplete } = dialogSlice.actions;

/** Starts the close animation; the dialog shell reports its end with `hideDialogComplete`. */
export const hideDialog = (type: DialogType) => (dispatch: AppDispatch) => {
  dispatch(hideDialogStart(type));
};
