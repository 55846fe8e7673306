import { useQueryClient } from '@tanstack/react-query';
import { trimUnusedContactPages } from '@/renderer/contacts/useContactPages';
import { useContactsChangeDetector } from '@/renderer/contacts/useContactsChangeDetector';

/** Everything that was read from the CRMs is read again when they report a change. */
export function useContactRefresh(): void {
  const client = useQueryClient();
  useContactsChangeDetector(() => {
    trimUnusedContactPages(client);
    void client.invalidateQueries({ queryKey: ['contact'] });
  });
}
