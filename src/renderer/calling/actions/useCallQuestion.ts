import { useEffect, useRef } from 'react';
import {
  appStore,
  type ConfirmDialogParams,
  type ConfirmDialogRequest,
  hideDialogComplete,
  showDialog,
  useAppDispatch,
} from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';

/** Asks for a confirmation about the call as it stands, and withdraws it when the call or its lines change. */
export function useCallQuestion({
  id,
  state,
  participants,
}: CallView): (question: ConfirmDialogParams) => void {
  const dispatch = useAppDispatch();
  const asked = useRef<ConfirmDialogRequest>(undefined);
  const lines = participants.map(({ role, isActiveLine }) => `${role} ${isActiveLine}`).join();

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what the question was about
  useEffect(
    () => () => {
      if (asked.current && appStore.getState().dialog.confirmDialog === asked.current) {
        dispatch(hideDialogComplete('confirm'));
      }
    },
    [id, state, lines, dispatch],
  );

  return (params) => {
    asked.current = { type: 'confirm', params };
    dispatch(showDialog(asked.current));
  };
}
