import { k, t } from '@/i18n';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { CallSplitButton, PresenceStatusLabel, ProfileBlock } from '@/renderer/ui';
import { useTeamContactStatus, useTeamWebuser } from '../colleagueStatus';
import styles from './ContactDetail.module.css';
import { ContactInfoTable } from './ContactInfoTable';

export function ContactDetailContent({ contact }: { contact: ContactRecord }) {
  const { title, subTitle } = getContactDisplayName(contact);
  const status = useTeamContactStatus(contact);
  const webuser = useTeamWebuser(contact);
  const { dialType, dial, isValid } = useDialOrTransfer('');
  const numbers = contact.phoneNumbers;

  return (
    <div className={styles.content}>
      <ProfileBlock
        direction="vertical"
        size="large"
        title={title}
        subTitle={contact.isTeam ? status && <PresenceStatusLabel status={status} /> : subTitle}
        avatar={{ type: getContactAvatarType(contact), src: contact.avatarUrl, status, size: 'medium' }}
        statusNote={webuser?.statusNote}
      />
      <div className={styles.actions}>
        <CallSplitButton
          phoneNumbers={numbers}
          defaultPhoneNumber={numbers[0] ?? null}
          type={dialType}
          disabled={!isValid(numbers.map(({ e164 }) => e164))}
          tooltip={
            dialType === 'transfer'
              ? t(k.global_callButton_transfer_tooltip_label, title || (numbers[0]?.localized ?? ''))
              : undefined
          }
          onClick={(number) => void dial(dialType, number, contact, 'Contacts')}
        />
      </div>
      <ContactInfoTable contact={contact} />
    </div>
  );
}
