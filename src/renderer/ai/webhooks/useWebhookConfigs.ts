/*
 * Keeps an edited copy of the webhooks beside the stored ones. Loading fills the store; the first
 * change or addition makes the copy, and from then on the copy is what is shown. Saving checks all
 * addresses, writes the entries and then drops the copy, so the store is shown again. Deleting a
 * stored webhook goes to the server at once, after a confirmation, and does not wait for a save.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { WebhookConfigMethod, WebhookPayloadType } from '@/renderer/data';
import {
  deleteWebhookConfig,
  listWebhookConfigs,
  loadWebhookConfigs,
  updateWebhookConfig,
  useAppDispatch,
  useCurrentUser,
  useWebhooksState,
  type WebhookConfig,
} from '@/renderer/store';
import { NotificationTone, useAttempt, useConfirmDialog, useSnackbar } from '@/renderer/ui';
import { isWebhookUrl } from './isWebhookUrl';

/**
 * The shape that is sent: the address without outer spaces and the missing fields filled in. The
 * id is not part of it and is passed separately.
 */
const withDefaults = (config: WebhookConfig) => ({
  url: config.url.trim(),
  method: config.method ?? WebhookConfigMethod.POST,
  headers: config.headers ?? {},
  payload_type: config.payload_type ?? WebhookPayloadType.JSON,
});

/**
 * The order does not matter, and a missing payload type equals JSON. The address is compared as
 * typed, so a space at its end counts as a change.
 */
const areWebhookConfigsUnchanged = (edited: WebhookConfig[], stored: WebhookConfig[]) =>
  edited.length === stored.length &&
  edited.every((config) => {
    // An entry that was just added is not found; the comparison of the address then fails first,
    // and the defaults are not asked of undefined.
    const before = stored.find(({ id }) => id === config.id);
    return (
      before?.url === config.url && withDefaults(before).payload_type === withDefaults(config).payload_type
    );
  });

/** Reads the account's webhooks into the store each time the editor opens. */
function useWebhookConfigsLoader(accountId: string) {
  const dispatch = useAppDispatch();
  return useQuery({
    queryKey: ['webhookConfigs', accountId],
    gcTime: 0,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
    async queryFn() {
      try {
        dispatch(loadWebhookConfigs(await listWebhookConfigs(accountId)));
        // The data lives in the store, but a query function must not return undefined, so null
        // marks the success.
        return null;
      } catch (error) {
        appLogger.error('Could not load the webhooks', error);
        throw error;
      }
    },
  });
}

/** The labs webhooks as they are edited. Their headers can hold secrets: no configuration is ever logged. */
export function useWebhookConfigs() {
  const dispatch = useAppDispatch();
  const { masterSipId: accountId } = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  const attempt = useAttempt();
  const askToConfirm = useConfirmDialog();
  const { isSuccess: isLoaded, isError, refetch } = useWebhookConfigsLoader(accountId);
  const { webhookConfigs: stored } = useWebhooksState();
  // Undefined means that there are no edits and the store is shown; an empty list is an edit of
  // its own.
  const [edited, setEdited] = useState<WebhookConfig[]>();
  const [invalidIds, setInvalidIds] = useState<string[]>([]);
  const [isSaving, setIsSaving] = useState(false);
  // Empty until this load has succeeded, so older contents of the store don't show up as current.
  const configs = isLoaded ? (edited ?? stored) : [];

  function discardEdits() {
    setEdited(undefined);
    setInvalidIds([]);
  }

  function change(changed: WebhookConfig) {
    setEdited(configs.map((config) => (config.id === changed.id ? changed : config)));
    // Only the changed entry loses its error; the others keep theirs until the next save.
    setInvalidIds(invalidIds.filter((id) => id !== changed.id));
  }

  function remove(webhookConfigId: string) {
    // Works on the list as it is when the deletion is done, not when it was asked for. Without
    // edits it stays undefined.
    const drop = () => setEdited((list) => list?.filter(({ id }) => id !== webhookConfigId));
    // An entry that was added but not saved is dropped without a question or a request.
    if (!stored.some(({ id }) => id === webhookConfigId)) return drop();
    const deleteStored = () => dispatch(deleteWebhookConfig({ accountId, webhookConfigId })).unwrap();
    askToConfirm({
      text: t(k.settingsLabs_settings_webhook_settings_delete_text),
      critical: true,
      // After a failed deletion the entry stays in the edited list.
      onAction: async () => (await attempt('Could not delete the webhook', deleteStored)) && drop(),
    });
  }

  async function save() {
    const invalid = configs.filter(({ url }) => !isWebhookUrl(url.trim()));
    setInvalidIds(invalid.map(({ id }) => id));
    // One invalid address holds back the whole save, before any write has started.
    if (invalid.length > 0) return;
    const write = (config: WebhookConfig) =>
      dispatch(
        updateWebhookConfig({ accountId, webhookConfigId: config.id, webhookConfig: withDefaults(config) }),
      ).unwrap();
    setIsSaving(true);
    // Every shown entry is written, changed or not, and a single failure makes the save count as
    // failed.
    const isSaved = await attempt('Could not save the webhook', () => Promise.all(configs.map(write)));
    setIsSaving(false);
    // The edits are kept after a failure, so the user can save again without typing anew.
    if (!isSaved) return;
    discardEdits();
    showSnackbar(t(k.settingsLabs_settings_webhook_settings_save_snackbar_text), NotificationTone.SUCCESS);
  }

  return {
    configs,
    invalidIds,
    isSaving,
    hasChanges: isLoaded && !areWebhookConfigsUnchanged(configs, stored),
    reload: isError ? () => void refetch() : undefined,
    add: isLoaded ? () => setEdited([...configs, { id: crypto.randomUUID(), url: '' }]) : undefined,
    change,
    remove,
    save,
    discardEdits,
  };
}
