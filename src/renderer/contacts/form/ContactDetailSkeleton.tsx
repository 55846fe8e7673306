import { k, t } from '@/i18n';
import { DetailPageLayout, Skeleton, SlideOverHeader } from '@/renderer/ui';
import styles from './ContactDetailSkeleton.module.css';

/** Stands in for a contact slide-over while its CRM is asked. */
export const ContactDetailSkeleton = ({ phoneNumbersCount = 0 }: { phoneNumbersCount?: number }) => (
  <DetailPageLayout header={<SlideOverHeader headline={t(k.contactDetail_title)} />}>
    <div aria-busy="true" className={styles.skeleton}>
      <div className={styles.line}>
        <Skeleton type="avatar" height={44} />
        <div className={styles.stack}>
          <Skeleton type="text" width={200} height={18} />
          <Skeleton type="text" width={140} height={16} />
        </div>
      </div>
      <div className={styles.line}>
        <Skeleton type="icon" height={20} />
        <Skeleton type="text" width={98} height={14} />
        <Skeleton type="icon" height={20} />
        <Skeleton type="text" width={98} height={14} />
      </div>
      {Array.from({ length: phoneNumbersCount }, (_, index) => index).map((row) => (
        <div key={row} className={styles.stack}>
          <Skeleton type="text" width={80} height={12} />
          <Skeleton type="text" width={160} height={12} />
        </div>
      ))}
    </div>
  </DetailPageLayout>
);
