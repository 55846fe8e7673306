import { k, t } from '@/i18n';
import { EmptyState } from '@/renderer/ui';
import styles from './CrmErrorState.module.css';

type CrmErrorStateProps = { error: Error; onReload: () => void };

/** Stands where contacts would be when the CRMs could not be asked. */
export const CrmErrorState = ({ error, onReload }: CrmErrorStateProps) => (
  <div role="alert" className={styles.error}>
    <EmptyState
      hasBackground={false}
      title={t(k.global_notification_errorSomethingWentWrong)}
      text={error.message}
      action={{ text: t(k.appMenu_contextButton_reload), onClick: onReload }}
    />
  </div>
);
