import { useMutation, useMutationState, useQuery, useQueryClient } from '@tanstack/react-query';
import { k, t } from '@/i18n';
import { type BlocklistEntry, blocklistApi } from '@/renderer/core/api';
import { contactsLogger } from '@/renderer/core/logging';
import { localizePhoneNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { getBuildSettings } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { ExternalTextLink, NotificationTone, useSnackbar } from '@/renderer/ui';

const BLOCKLIST_KEY = ['blacklist'];

/** The number is in the list's form. */
type Change = { phoneNumber: string; isBlocked: boolean };

/** The service lists every number with a "+", even a short one. */
const toListForm = (number: string, region: string) => toE164(number, region).replace(/^\+?/, '+');

function applyChange(entries: BlocklistEntry[], { phoneNumber, isBlocked }: Change): BlocklistEntry[] {
  const others = entries.filter((entry) => entry.phoneNumber !== phoneNumber);
  return isBlocked ? [...others, { phoneNumber, isBlock: false }] : others;
}

const BlocklistLink = () => (
  <ExternalTextLink to={`${getBuildSettings().VITE_APP_BASE_URL}/blocklist`}>
    {t(k.contactDialogHeader_blocklist_openBlocklist_label)}
  </ExternalTextLink>
);

/** Whether the account refuses calls from a number. A change shows at once and outlives the menu that made it. */
export function useBlocklist(number: string) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const client = useQueryClient();
  const { showSnackbar } = useSnackbar();
  const { data: entries = [] } = useQuery({ queryKey: BLOCKLIST_KEY, queryFn: blocklistApi.list });
  const pendingChanges = useMutationState({
    filters: { mutationKey: BLOCKLIST_KEY, status: 'pending' },
    select: ({ state }) => state.variables as Change,
  });

  const { mutate } = useMutation({
    mutationKey: BLOCKLIST_KEY,
    // One request at a time, so that the service ends up with the last click too.
    scope: { id: 'blocklist' },
    mutationFn: ({ phoneNumber, isBlocked }: Change) =>
      withWriteLimit(() => (isBlocked ? blocklistApi.add(phoneNumber) : blocklistApi.remove(phoneNumber))),
    async onSuccess(_answer, change) {
      await client.cancelQueries({ queryKey: BLOCKLIST_KEY });
      client.setQueryData<BlocklistEntry[]>(BLOCKLIST_KEY, (known = []) => applyChange(known, change));
      const text = change.isBlocked
        ? k.contactDialogHeader_blocklist_snackbar_addNumber
        : k.contactDialogHeader_blocklist_snackbar_removeNumber;
      // The English text for unblocking has no blank behind the number. Elsewhere two show as one.
      showSnackbar(t(text, `${localizePhoneNumber(number, region)} `), NotificationTone.INFO, {
        renderActions: () => <BlocklistLink />,
      });
    },
    onError(error) {
      contactsLogger.error('Could not change the blocklist', error);
      showSnackbar(t(k.global_notification_genericError), NotificationTone.CRITICAL);
    },
    onSettled: () => void client.invalidateQueries({ queryKey: BLOCKLIST_KEY }),
  });

  const phoneNumber = toListForm(number, region);
  const isBlocked = pendingChanges
    .reduce(applyChange, entries)
    .some((entry) => !entry.isBlock && entry.phoneNumber === phoneNumber);
  const isChanging = pendingChanges.some((change) => change.phoneNumber === phoneNumber);
  return { isBlocked, isChanging, toggle: () => mutate({ phoneNumber, isBlocked: !isBlocked }) };
}
