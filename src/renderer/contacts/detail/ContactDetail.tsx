import { k, t } from '@/i18n';
import { contactScopeLabels } from '@/renderer/core/crm/contactLabels';
import { hideSlideover, type SlideOverParams, useAppDispatch } from '@/renderer/store';
import { DetailPageLayout, SlideOverHeader, useHotkey } from '@/renderer/ui';
import styles from './ContactDetail.module.css';
import { ContactDetailContent } from './ContactDetailContent';

/** One contact, as it was when the slide-over was opened. */
export function ContactDetail({ contact }: SlideOverParams['contactDetail']) {
  const dispatch = useAppDispatch();
  useHotkey('esc', () => void dispatch(hideSlideover()));
  const headline = (
    <>
      {t(k.contactDetail_title)}
      {contact.scope && <span className={styles.scope}> {t(contactScopeLabels[contact.scope])}</span>}
    </>
  );
  return (
    <DetailPageLayout header={<SlideOverHeader headline={headline} />}>
      <ContactDetailContent contact={contact} />
    </DetailPageLayout>
  );
}
