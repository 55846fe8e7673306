import { useQueryClient } from '@tanstack/react-query';
import { useContactsChangeDetector } from '@/renderer/contacts/useContactsChangeDetector';

/** Everything that was read from the CRMs is read again when they report a change. */
export function useContactRefresh(): void {
  const client = useQueryClient();
  useContactsChangeDetector(() => void client.invalidateQueries({ queryKey: ['contact'] }));
}
