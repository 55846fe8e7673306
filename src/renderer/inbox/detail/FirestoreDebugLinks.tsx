/*
 * Shows, in a fieldset for test accounts, the ids of a call's document and of its call log draft.
 * Pressing the first id opens the document in the Firebase console, under the collection picked in
 * the select; pressing the second copies it. Both ids also have a copy button, driven by useCopy,
 * which pairs a text with a short-lived success state.
 */
import { useEffect, useState } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { recordHash } from '@/renderer/core/crm/entities';
import { documentPaths } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { getBuildSettings, type InboxEventIdentifier } from '@/renderer/data';
import {
  ButtonSize,
  ButtonType,
  copyToClipboard,
  IconButton,
  Select,
  SuccessCheckIcon,
  TestAccountOnlyFieldset,
  useLocalStorageState,
} from '@/renderer/ui';
import styles from './FirestoreDebugLinks.module.css';

const CONSOLE_URL = 'https://console.firebase.google.com';
const COPIED_MS = 1500;
/**
 * The keys serve both as the stored choice and as the collection segment of the console path, so
 * renaming one changes the address and orphans choices already saved.
 */
const KINDS: Record<string, string> = { 'inbox-events': 'Inbox Event', 'call-logs': 'Call Log' };

/** For test accounts: where this call lies in the database. */
export function FirestoreDebugLinks({ accountId, channelId, docId }: InboxEventIdentifier) {
  const [kind, setKind] = useLocalStorageState('inbox-events-firestore-link-target', 'inbox-events');
  // Computed from session and channel without reading any document, so the id is there at once.
  const draftId = recordHash({ sessionId: docId, channelId });
  const eventIdCopy = useCopy(docId);
  const draftIdCopy = useCopy(draftId);

  function openConsole() {
    const project = getBuildSettings().VITE_FIREBASE_PROJECT_ID;
    // The console takes the document path as a single address segment with its slashes written as
    // ~2F, so an ending of '/call-logs/x1' becomes '~2Fcall-logs~2Fx1'.
    const path = `/${documentPaths.channel(accountId, channelId)}/${kind}/${docId}`.replaceAll('/', '~2F');
    PlatformBridge.openInBrowser(
      `${CONSOLE_URL}/u/0/project/${project}/firestore/databases/-default-/data/${path}`,
    );
  }

  return (
    <TestAccountOnlyFieldset className={styles.links}>
      <Select value={kind} onChange={setKind}>
        <Select.Trigger ariaLabel="Document" className={styles.select}>
          {KINDS[kind]}
        </Select.Trigger>
        <Select.List>
          {Object.entries(KINDS).map(([value, label]) => (
            <Select.List.Item key={value} value={value}>
              {label}
            </Select.List.Item>
          ))}
        </Select.List>
      </Select>
      <IdButton id={docId} onClick={openConsole} />
      <CopyButton label="Copy Inbox Event ID" {...eventIdCopy} />
      <span className={styles.label}>Call Log Draft</span>
      <IdButton id={draftId} onClick={draftIdCopy.copy} />
      <CopyButton label="Copy Call Log Draft ID" {...draftIdCopy} />
    </TestAccountOnlyFieldset>
  );
}

function useCopy(text: string) {
  // A time instead of a flag, because a second copy has to change the state for the effect to run
  // again: copied at 0 and at 1000 ms, the tick stays until 2500 ms, not 1500.
  const [copiedAt, setCopiedAt] = useState<number>();
  // Each copy starts the time anew.
  useEffect(() => {
    if (!copiedAt) return;
    const timer = setTimeout(() => setCopiedAt(undefined), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copiedAt]);
  return {
    isCopied: !!copiedAt,
    copy() {
      void copyToClipboard(text);
      setCopiedAt(Date.now());
    },
  };
}

const IdButton = ({ id, onClick }: { id: string; onClick: () => void }) => (
  <button type="button" className={styles.id} onClick={onClick}>
    {id}
  </button>
);

const CopyButton = ({ label, isCopied, copy }: { label: string } & ReturnType<typeof useCopy>) => (
  <IconButton
    buttonType={ButtonType.QUIET}
    buttonSize={ButtonSize.MICRO}
    ariaLabel={label}
    icon={<SuccessCheckIcon size="micro" icon={<Icons.Copy size={16} />} isSuccess={isCopied} />}
    onClick={copy}
  />
);
