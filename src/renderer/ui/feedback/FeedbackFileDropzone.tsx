/*
 * Collects files for the report, dropped onto the zone or chosen through a hidden file input that
 * the button clicks. Both ways end in `add`, which has the files checked and then hands the longer
 * list to the owner. The list itself belongs to the owner; kept here are the error and whether
 * something is being dragged over the zone.
 */
import clsx from 'clsx';
import { type DragEvent, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Button } from '../controls/button/Button';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { IconButton } from '../controls/button/IconButton';
import { FormError } from '../controls/field/FormError';
import { checkAttachments, MAX_MEGABYTES } from './checkAttachments';
import styles from './FeedbackFileDropzone.module.css';

export interface AttachmentItem {
  /**
   * Made when the file is added. It serves as React's key and for removal, because two files may
   * have the same name.
   */
  id: string;
  file: File;
}

type FeedbackFileDropzoneProps = {
  files: AttachmentItem[];
  setFiles: (files: AttachmentItem[]) => void;
};

export function FeedbackFileDropzone({ files, setFiles }: FeedbackFileDropzoneProps) {
  const picker = useRef<HTMLInputElement>(null);
  const [isActive, setIsActive] = useState(false);
  const [error, setError] = useState<string>();

  function add(added: File[]) {
    // Dragged text, for example, brings no files. An error already shown then stays.
    if (added.length === 0) return;
    // The new files are checked together with those already attached, and taken or refused as a
    // whole: if one of three is refused, none is added.
    const refusal = checkAttachments(
      files.map(({ file }) => file),
      added,
    );
    // Undefined when nothing was refused, which also clears the previous error.
    setError(refusal);
    if (!refusal) setFiles([...files, ...added.map((file) => ({ id: crypto.randomUUID(), file }))]);
  }

  function remove(id: string) {
    // The error was about an earlier attempt to add files and may no longer hold for the shorter
    // list.
    setError(undefined);
    setFiles(files.filter((item) => item.id !== id));
  }

  function drop(event: DragEvent) {
    // Without this the browser would handle the drop itself, for instance by opening the file in
    // place of the app.
    event.preventDefault();
    setIsActive(false);
    // The input's `accept` has no effect on dropped files, so for them `checkAttachments` is the
    // check that counts.
    add([...event.dataTransfer.files]);
  }

  return (
    <div className={styles.attachments}>
      {files.length > 0 && (
        <ul className={styles.files}>
          {files.map(({ id, file }) => (
            <li key={id} className={styles.file}>
              <span className={styles.name}>{file.name}</span>
              <IconButton
                icon={<Icons.Delete size={16} />}
                ariaLabel={t(k.feedbackDialog_fileInput_removeFile_alt)}
                buttonType={ButtonType.QUIET}
                buttonSize={ButtonSize.MICRO}
                critical
                onClick={() => remove(id)}
              />
            </li>
          ))}
        </ul>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button inside does the same by keyboard. */}
      <div
        className={clsx(styles.zone, isActive && styles.active, error && styles.invalid)}
        onDragOver={(event) => {
          // An element accepts drops only if the default of `dragover` is prevented; otherwise
          // `drop` wouldn't fire.
          event.preventDefault();
          setIsActive(true);
        }}
        onDragLeave={({ currentTarget, relatedTarget }) => {
          // The event also arrives when the pointer moves between the zone and its children.
          // `relatedTarget` is what the pointer enters: inside the zone nothing changes, while an
          // element outside or null, as on leaving the window, ends the highlight.
          if (!currentTarget.contains(relatedTarget as Node | null)) setIsActive(false);
        }}
        onDrop={drop}
      >
        {isActive ? (
          t(k.feedbackDialog_fileInput_dropNow_label)
        ) : (
          <>
            <span className={styles.choice}>
              {t(k.feedbackDialog_fileInput_dropFileHere_label)}
              <Button buttonSize={ButtonSize.MICRO} onClick={() => picker.current?.click()}>
                <Icons.Add size={16} />
                {t(k.feedbackDialog_fileInput_chooseFile_label)}
              </Button>
            </span>
            <span className={styles.formats}>
              {t(k.feedbackDialog_fileInput_supportedFormats_label, MAX_MEGABYTES)}
            </span>
          </>
        )}
        <input
          ref={picker}
          type="file"
          hidden
          multiple
          accept=".png,.jpg,.jpeg"
          onChange={({ currentTarget }) => {
            // Copied into an array first, since resetting the value below also empties the input's
            // file list.
            add([...(currentTarget.files ?? [])]);
            // So that the same file can be picked again.
            currentTarget.value = '';
          }}
        />
      </div>
      {error && <FormError>{error}</FormError>}
    </div>
  );
}
