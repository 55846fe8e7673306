/*
 * Shows a one-time notice about a completed move, with a text, a link to more information and a
 * picture. The shell is told that it can't be cancelled, which leaves the button and the close
 * cross as the ways out offered here. Both run the same function, which marks the notice as seen
 * and then closes it. Following the link does neither.
 */
import { k, t } from '@/i18n';
import { markFeatureAnnouncementSeen } from '@/renderer/core/announcements';
import { useDialogState } from '@/renderer/store';
import {
  Button,
  ButtonType,
  CloseButton,
  DialogShell,
  type DialogViewProps,
  ExternalTextLink,
  ScrollContainer,
  useDialogTitleId,
  useTheme,
} from '@/renderer/ui';
import styles from './MigrationCompletedDialog.module.css';
import { MIGRATION_ANNOUNCEMENT_KEY } from './useMigrationAnnouncement';

/**
 * Used both to name the dialog to the shell and to recognize it in the dialog state. If the two
 * differed, the closing animation wouldn't start.
 */
const TYPE = 'zelpbx-migration-completed';

/** Tells once that the account has moved to the zel PBX. It has to be answered. */
export function MigrationCompletedDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type={TYPE} animatingOut={isAnimatingOut === TYPE} canCancel={false}>
      <Announcement
        close={() => {
          // Without the mark the notice would still count as unseen after closing. The key is
          // shared with useMigrationAnnouncement, so both speak of the same entry.
          markFeatureAnnouncementSeen(MIGRATION_ANNOUNCEMENT_KEY);
          closeDialog();
        }}
      />
    </DialogShell>
  );
}

function Announcement({ close }: { close: () => void }) {
  // Becomes part of the picture's file name: 'dark' loads the file ending in -dark.png. A new
  // theme therefore needs a picture of its own.
  const theme = useTheme();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the page's shortcuts out.
    <div className={styles.frame} onKeyUp={(event) => event.stopPropagation()}>
      <div className={styles.column}>
        <ScrollContainer gutter="only-when-needed" className={styles.text}>
          <h2 id={useDialogTitleId()} className={styles.title}>
            {t(k.featureAnnouncement_zelpbx_title)}
          </h2>
          <p>{t(k.featureAnnouncement_zelpbx_description_first)}</p>
          <p>{t(k.featureAnnouncement_zelpbx_description_second)}</p>
        </ScrollContainer>
        <ExternalTextLink to={t(k.featureAnnouncement_zelpbx_url)} className={styles.link}>
          {t(k.global_featureHint_link_label)}
        </ExternalTextLink>
        <Button autoFocus buttonType={ButtonType.PRIMARY} className={styles.done} onClick={close}>
          {t(k.featureAnnouncement_zelpbx_button_label)}
        </Button>
      </div>
      <img
        src={`images/zelpbx-announcement/zelpbx-announcement-${theme}.png`}
        alt=""
        className={styles.picture}
      />
      <span className={styles.close}>
        <CloseButton onClick={close} />
      </span>
    </div>
  );
}
