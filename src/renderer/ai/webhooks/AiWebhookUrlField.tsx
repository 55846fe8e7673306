/*
 * Loads the address once per mount, lets the user edit it and saves it on blur, on Enter and on
 * unmounting. All three go through save, which decides between deleting, writing and showing an
 * error. What the field shows comes from three layers: the typed text, else the last address
 * written here, else the loaded one.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { deleteAiWebhookUrl, getAiWebhookUrl, setAiWebhookUrl } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { ButtonType, IconButton, TextInput, useAttempt } from '@/renderer/ui';
import { LoadError } from '../shared/LoadError';
import { useUnsavedNotice } from '../shared/useUnsavedNotice';
import { isWebhookUrl } from './isWebhookUrl';
import styles from './webhooks.module.css';

const loadUrl = () =>
  getAiWebhookUrl().catch((error: unknown) => {
    appLogger.error('Failed to load AI webhook:', error);
    // Thrown again so that the query fails and the error view with its retry appears.
    throw error;
  });

/** Where an account on the zel PBX has its AI results sent. Leaving the field, in any way, saves it. */
export function AiWebhookUrlField() {
  const attempt = useAttempt();
  const notice = useUnsavedNotice();
  // Nothing is cached after unmounting, and nothing is fetched again by age while the field is
  // open, so a later answer can't replace what is being edited.
  const loaded = useQuery({
    queryKey: ['aiWebhookUrl'],
    queryFn: loadUrl,
    gcTime: 0,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
  // An empty string means deleted and still wins over the loaded address, since ?? passes over
  // null and undefined alone.
  const [writtenUrl, setWrittenUrl] = useState<string>();
  // Undefined means untouched; an empty string means that the user cleared the field.
  const [typed, setTyped] = useState<string>();
  const [isInvalid, setIsInvalid] = useState(false);
  const [isSaving, setIsSaving] = useState(false);
  const savedUrl = writtenUrl ?? loaded.data ?? '';
  const text = typed ?? savedUrl;
  const isBusy = loaded.isPending || isSaving;

  async function update(url: string) {
    setIsSaving(true);
    try {
      await withWriteLimit(() => setAiWebhookUrl(url));
      setWrittenUrl(url);
      notice.hide();
    } catch (error) {
      appLogger.error('Failed to update AI webhook:', error);
      // The typed text stays, and the notice gets a function that writes this same address again.
      notice.show(() => update(url));
    }
    setIsSaving(false);
  }

  /** After a failure the address is back in the field: call content still goes there. */
  async function remove() {
    notice.hide();
    setIsInvalid(false);
    setIsSaving(true);
    if (await attempt('Failed to delete AI webhook:', deleteAiWebhookUrl)) setWrittenUrl('');
    setTyped(undefined);
    setIsSaving(false);
  }

  function save() {
    const url = text.trim();
    // Stops a second write when a blur follows Enter while the first is still running, and any
    // write when nothing but outer spaces changed.
    if (isBusy || url === savedUrl) return;
    // Clearing the field and leaving it deletes the webhook.
    if (!url) void remove();
    else if (isWebhookUrl(url)) void update(url);
    else setIsInvalid(true);
  }
  // The effect below runs its clean-up once, on unmounting. Without the effect event it would save
  // with the text of the first render.
  const saveLatest = useEffectEvent(save);
  useEffect(() => () => saveLatest(), []);

  if (loaded.isError) return <LoadError onRetry={() => void loaded.refetch()} />;
  return (
    <div className={styles.address}>
      <TextInput
        label={t(k.aiFeatures_settings_webhook_input_title)}
        placeholder={t(k.aiFeatures_settings_webhook_input_placeholder)}
        value={text}
        disabled={isBusy}
        errorMessage={isInvalid ? t(k.aiFeatures_settings_webhook_input_invalid_url_error) : undefined}
        onChange={(changed) => {
          setTyped(changed);
          setIsInvalid(false);
        }}
        onBlur={save}
        onKeyDown={({ key }) => key === 'Enter' && save()}
      />
      <IconButton
        icon={<Icons.Delete />}
        ariaLabel={t(k.global_button_delete_label)}
        buttonType={ButtonType.QUIET}
        disabled={isBusy || !text}
        // Keeps the focus in the field: its blur would save the address that is to be deleted.
        onMouseDown={(event) => event.preventDefault()}
        onClick={remove}
      />
    </div>
  );
}
