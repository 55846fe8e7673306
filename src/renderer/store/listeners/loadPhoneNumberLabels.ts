import { fetchNumberAliases } from '@/renderer/core/api';
import { apiLogger } from '@/renderer/core/logging';
import type { AppDispatch } from '../rootReducer';
import { setPhoneNumberLabels } from '../slices/accountSlice';

/** Asks once; without an answer the numbers are shown without their names. */
export function loadPhoneNumberLabels(dispatch: AppDispatch): () => void {
  let isStopped = false;
  fetchNumberAliases().then(
    (aliases) => isStopped || dispatch(setPhoneNumberLabels(aliases)),
    (error) => apiLogger.warn("Could not load the names of the account's numbers", error),
  );
  return () => {
    isStopped = true;
  };
}
