/*
 * Lists phone numbers, email and CRM link of a contact as table rows, each with a menu that copies
 * its value. Numbers are written in the way of the user's own region. Email and link get a row
 * only when there is something to show, so a contact may end up with an empty table.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getPhoneNumberLabelText } from '@/renderer/core/numbers/phoneNumberLabels';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { toMailtoAddress } from '@/renderer/core/platform';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { CopyContextMenu, copyToClipboard, ExternalTextLink } from '@/renderer/ui';
import { isWebAddress } from '../webAddresses';
import styles from './ContactInfoTable.module.css';

/** The ways to reach a contact. */
export function ContactInfoTable({ contact }: { contact: ContactRecord }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  // The source is needed only to name the CRM in the link's text.
  const { phoneNumbers, email, contactUrl, source } = contact;

  return (
    <table className={styles.table}>
      <tbody>
        {phoneNumbers.map(({ id, label, type, e164 }) => {
          // The same localized text is shown and copied. For a user in Germany, +493012345678
          // becomes "030 12345678" in both places.
          const text = localizePhoneNumber(e164, region);
          return (
            <Row key={`${id} ${label}`} title={getPhoneNumberLabelText(label, type)} copy={text}>
              {text}
            </Row>
          );
        })}
        {email && (
          <Row title={t(k.contactDetail_title_email)} copy={email}>
            <ExternalTextLink to={toMailtoAddress(email)}>{email}</ExternalTextLink>
          </Row>
        )}
        {isWebAddress(contactUrl) && (
          <Row title={t(k.contactDetail_tableHeader_integration)} copy={contactUrl}>
            <ExternalTextLink to={contactUrl}>
              {getIntegrationDisplayName(source, integrations)}
            </ExternalTextLink>
          </Row>
        )}
      </tbody>
    </table>
  );
}

/**
 * The text to copy is passed apart from the children, because these may be a link element and not
 * a plain string. For the CRM link the two differ: the row shows the CRM's name but copies the
 * URL.
 */
const Row = ({ title, copy, children }: { title: string; copy: string; children: ReactNode }) => (
  <tr>
    <th scope="row">{title}</th>
    <td>
      <CopyContextMenu copyOnClick={() => copyToClipboard(copy)}>{children}</CopyContextMenu>
    </td>
  </tr>
);
