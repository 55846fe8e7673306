/*
 * Lets the user type, save and clear a short status note. The field shows a local draft while
 * there is one, else the stored note; each draft remembers the stored note it was typed over,
 * which is how a change from elsewhere is noticed. Saving records the note as sent, writes it to
 * the store and marks success for a moment. The draft itself is dropped when the stored note
 * catches up.
 */
import { useId, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { Keys } from '@/renderer/core/shortcuts';
import { useCurrentUser, useWebuser, writeStatusNote } from '@/renderer/store';
import {
  ButtonSize,
  ButtonType,
  IconButton,
  ShortcutHint,
  SuccessCheckIcon,
  useRequest,
  useTimeout,
} from '@/renderer/ui';
import styles from './StatusNoteInput.module.css';

/**
 * The limit is in graphemes, not in UTF-16 units, so an emoji made of several code points uses up
 * one of the 20.
 */
const MAX_GRAPHEMES = 20;
const SAVED_MARK_MS = 1000;

/** A flag or a family of emojis counts once. */
const countGraphemes = (text: string) => [...new Intl.Segmenter().segment(text)].length;

export function StatusNoteInput({ accountId }: { accountId: string }) {
  const { webUserId } = useCurrentUser();
  const storedNote = useWebuser(webUserId)?.statusNote ?? null;
  const hintId = useId();
  const input = useRef<HTMLInputElement>(null);
  const [run] = useRequest('Failed to update custom user status');
  const [isMarkedSaved, setIsMarkedSaved] = useState(false);
  // The delay is null while there is no mark, so a timer is asked for just after a save.
  useTimeout(() => setIsMarkedSaved(false), isMarkedSaved ? SAVED_MARK_MS : null);

  // What is typed gives way to a note from elsewhere, but not to those that were sent from here.
  const [draft, setDraft] = useState<{ text: string; over: string | null }>();
  // Holds every note sent since mounting, failed ones included; the last entry decides whether the
  // check mark fits the text in the field.
  const [sentNotes, setSentNotes] = useState<(string | null)[]>([]);
  // State is set during rendering, which React answers with another render at once. It can't loop:
  // afterwards the draft is either gone or its over equals the stored note.
  if (draft && draft.over !== storedNote) {
    // Say "Lunch" was sent and the user has typed on to "Lunch at 1". When "Lunch" arrives from
    // the store, the draft stays and now lies over "Lunch". Had the text still been "Lunch", the
    // draft would go, as it would for a note not sent from here.
    const isOwn = sentNotes.includes(storedNote) && draft.text !== storedNote;
    setDraft(isOwn ? { ...draft, over: storedNote } : undefined);
  }
  // An empty draft counts as text, so a field that was emptied doesn't fall back to the stored
  // note.
  const text = draft?.text ?? storedNote ?? '';

  function type(typed: string) {
    // A longer note, written elsewhere, can still be shortened.
    if (countGraphemes(typed) > MAX_GRAPHEMES && typed.length >= text.length) return;
    setDraft({ text: typed, over: storedNote });
    setIsMarkedSaved(false);
  }

  // Serves both Enter and the clear button; an empty note takes the status away.
  async function save(note: string) {
    // Recorded before the request, since the store may report the new note before the request has
    // ended.
    setSentNotes((notes) => [...notes, note]);
    if (!(await run(() => writeStatusNote(accountId, webUserId, note)))) {
      // What was typed can be sent again; a note that couldn't be taken away is still there for the others.
      if (!note) setDraft(undefined);
      return;
    }
    setIsMarkedSaved(true);
    amplitudeTrack({ name: note ? 'Custom User Status Set' : 'Custom User Status Cleared' });
  }

  return (
    <div className={styles.field}>
      <Icons.AnnotationText size={16} />
      <input
        ref={input}
        value={text}
        placeholder={t(k.global_text_customUserStatusPlaceholder)}
        aria-label={t(k.global_text_customUserStatusPlaceholder)}
        aria-describedby={hintId}
        onChange={({ target }) => type(target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter confirms the composition and must not send
          // the half-finished note.
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          event.preventDefault();
          // A missing note equals an empty field here, so Enter in an untouched field sends
          // nothing.
          if (text !== (storedNote ?? '')) void save(text);
        }}
      />
      <span id={hintId} hidden>
        {t(k.global_text_customUserStatus_enterToConfirm_description)}
      </span>
      {text && (
        <IconButton
          icon={<Icons.ClearContext />}
          ariaLabel={t(k.global_button_deleteSearch_alt)}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => {
            // The button is about to go.
            input.current?.focus();
            // Empties the field at once instead of waiting for the store, and gives save a draft
            // to drop if the request fails.
            type('');
            void save('');
          }}
        />
      )}
      {(text !== storedNote || isMarkedSaved) && (
        <SuccessCheckIcon
          isSuccess={isMarkedSaved && text === sentNotes.at(-1)}
          icon={<ShortcutHint combination={[Keys.enter]} variant="secondary" interactive={false} />}
        />
      )}
      <span className="sr-only" role="status">
        {isMarkedSaved && t(k.channelSettings_saved_label)}
      </span>
    </div>
  );
}
