/*
 * Lists the user's phones from the store, each as a row that leads to its detail page. Until the
 * phones have been fetched once there is a spinner; after that an empty list means that there
 * really are none, and an empty state takes the place of the card.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { PhonesEmptyIllustration } from '@/renderer/assets/illustrations';
import {
  areAllPhonesOffline,
  type Phone,
  showDialog,
  useAppDispatch,
  usePhonesState,
} from '@/renderer/store';
import { Button, ButtonSize, EmptyState, SettingsCard, SettingsPageFrame, Spinner } from '@/renderer/ui';
import { AllDisconnectedBanner, PhoneBadges } from './PhoneStatus';
import styles from './PhonesSettingsPage.module.css';
import { ManageRoutingButton, openRoutingAdministration, SyncPhonesButton } from './phoneButtons';

export function PhonesSettingsPage() {
  const { phones, lastFetched } = usePhonesState();
  // Null stands for not fetched yet. Without this check the empty state would show up before the
  // first answer has arrived.
  if (lastFetched === null) {
    return <Spinner text={t(k.settingsPayment_text_subscriptionsLoading)} className={styles.loading} />;
  }
  return (
    <SettingsPageFrame
      title={t(k.settingsPhones_settings_headline)}
      actions={
        <>
          <ManageRoutingButton />
          <SyncPhonesButton />
        </>
      }
    >
      {phones.length === 0 ? (
        <NoPhones />
      ) : (
        <SettingsCard noPadding>
          {phones.map((phone) => (
            <PhoneRow key={phone.id} phone={phone} />
          ))}
        </SettingsCard>
      )}
      {areAllPhonesOffline(phones) && <AllDisconnectedBanner />}
    </SettingsPageFrame>
  );
}

/**
 * The whole row is one button, so nothing else that can be clicked may be put inside it.
 */
function PhoneRow({ phone }: { phone: Phone }) {
  const dispatch = useAppDispatch();
  // Opens the page by changing the dialog's sub path: id "7" gives "phone/7", which the route
  // "phone/:id" picks up. The id has to be the one in the store, as the detail page looks the
  // phone up by it.
  const open = () => dispatch(showDialog({ type: 'settings', subPath: `phone/${phone.id}` }));
  return (
    <button type="button" className={styles.row} onClick={open}>
      <span className={styles.summary}>
        <span className={styles.name}>{phone.name}</span>
        <PhoneBadges phone={phone} />
      </span>
      <Icons.NavigateNext size={20} />
    </button>
  );
}

/**
 * Its button opens the same routing administration as the one in the page's header, under a
 * different label.
 */
const NoPhones = () => (
  <EmptyState
    classNames={{ container: styles.empty }}
    image={<PhonesEmptyIllustration />}
    text={
      <div className={styles.emptyText}>
        <h3>{t(k.settingsPhones_text_noPhonesHeadline)}</h3>
        <p>{t(k.settingsPhones_text_noPhonesSubline)}</p>
        <Button buttonSize={ButtonSize.SMALL} onClick={openRoutingAdministration}>
          {t(k.settingsPhones_button_gotoRouting)}
        </Button>
      </div>
    }
  />
);
