import { contactWritesSettled } from '@/renderer/core/crm/contactWrites';
import { appStore } from '../appStore';
import { isContactFormOpen } from '../slices/slideoverSlice';

/**
 * Resolves once no contact is being entered, nor written into a CRM by a form that was left meanwhile; to false if there
 * was nothing to wait for.
 */
export async function contactFormClosed(): Promise<boolean> {
  const wasOpen = isContactFormOpen(appStore.getState());
  await new Promise<void>((resolve) => {
    const stop = appStore.subscribe(() => check());
    const check = () => {
      if (isContactFormOpen(appStore.getState())) return;
      stop();
      resolve();
    };
    check();
  });
  const writes = await contactWritesSettled();
  return wasOpen || writes.length > 0;
}
