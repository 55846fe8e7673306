/*
 * Lays out the form for a contact and holds none of the typed data itself: the values come in as
 * props, and an edit goes back to the caller as a complete new object. On the way, the edit is
 * compared with the initial values to tell the store whether there is anything unsaved. The
 * integration's attribute lists decide which text inputs appear and which are required, while the
 * phone numbers are left to their own list component. The saving state locks the CRM, switches the
 * buttons or brings up a banner.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { type ContactFormValues, isSameForm } from '@/renderer/core/crm/contactFormValues';
import {
  contactAttributeLabels,
  contactAttributeOrder,
  contactAttributePlaceholders,
} from '@/renderer/core/crm/contactLabels';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { SupportedIntegration } from '@/renderer/data';
import { setFormState, useAppDispatch } from '@/renderer/store';
import {
  Avatar,
  DetailPageLayout,
  Form,
  InlineBanner,
  NotificationTone,
  SaveButtons,
  Select,
  SlideOverHeader,
  TextInput,
  useHotkey,
  useIsDialogOpen,
} from '@/renderer/ui';
import styles from './ContactForm.module.css';
import { PhoneNumberInputList } from './PhoneNumberInputList';
import type { SavingState } from './useContactSaving';

/**
 * `onChange` gets the `name` of the chosen option, not the integration itself, so the caller has
 * to look that up.
 */
type CrmChoice = { options: readonly SupportedIntegration[]; onChange: (name: string) => void };

type ContactFormProps = {
  headline: string;
  notice?: ReactNode;
  /** None for a new one. */
  contact?: ContactRecord;
  /** The CRM decides which fields there are. */
  integration: SupportedIntegration;
  /** Without it the CRM is fixed. */
  choice?: CrmChoice;
  /** Without what the user has typed. */
  initialValues: ContactFormValues;
  /**
   * What the inputs show now. The form keeps no copy, so a caller that doesn't store what
   * `onChange` hands over leaves the inputs unchanged.
   */
  values: ContactFormValues;
  onChange: (values: ContactFormValues) => void;
  /** An address that the CRM has refused because another contact has it. */
  takenEmail?: string;
  /**
   * Moves the focus mark from the first text input to the last number row.
   */
  startsAtLastNumber?: boolean;
  /**
   * Both states lock the CRM. `running` also puts the buttons into their saving state, and `slow`
   * shows the banner while the buttons are usable again.
   */
  saving?: SavingState;
  onSubmit: () => void;
  onCancel: () => void;
  /** Stands below the numbers. */
  children?: ReactNode;
};

/**
 * Works while an input has the focus, too. It is off while a dialog is open, so that Escape there
 * doesn't cancel the form as well.
 */
export const useEscapeToCancel = (onCancel: () => void) =>
  useHotkey('esc', onCancel, { enableOnFormTags: true, enabled: !useIsDialogOpen() });

export function ContactForm({
  headline,
  notice,
  contact,
  integration,
  choice,
  initialValues,
  values,
  onChange,
  takenEmail,
  startsAtLastNumber = false,
  saving,
  onSubmit,
  onCancel,
  children,
}: ContactFormProps) {
  const dispatch = useAppDispatch();
  // Text fields and numbers both report through here. Outside of saving, typing a letter and
  // deleting it again ends with `undefined`, because the values equal the initial ones once more.
  const change = (next: ContactFormValues) => {
    // While it is saved, the initial values are no longer what the CRM has.
    dispatch(setFormState(saving || !isSameForm(next, initialValues) ? 'unsaved' : undefined));
    onChange(next);
  };
  // Comes from the stored contact, so it doesn't follow the name being typed.
  const title = contact ? getContactDisplayName(contact).title : t(k.contactDetail_headline_contactCreate);
  // Compares with the refused address itself rather than a flag: the error goes as soon as the
  // text differs and returns if the same address is entered again. Without a refused address, no
  // text matches.
  const emailError =
    values.EMAIL === takenEmail ? t(k.global_notification_contactCreateFieldConflictInCRM) : undefined;
  // Filtering comes before `map`, so index 0 is the first input that this CRM shows, even if it
  // stands later in the overall order. `|| undefined` leaves the data attribute out, as React
  // would otherwise write it as "false".
  return (
    <Form onSubmit={onSubmit} className={styles.form}>
      <DetailPageLayout
        header={<SlideOverHeader headline={headline} />}
        footer={<SaveButtons isSaving={saving === 'running'} onCancel={onCancel} />}
      >
        <div className={styles.fields}>
          {notice}
          {saving === 'slow' && (
            <InlineBanner
              tone={NotificationTone.INFO}
              message={t(k.contactDetail_notification_slowCrm, integration.displayName)}
            />
          )}
          <div className={styles.top}>
            <Avatar
              size="large"
              type={contact ? getContactAvatarType(contact) : 'unknown'}
              src={contact?.avatarUrl}
              name={title}
            />
            <h3>{title}</h3>
          </div>
          <ContactCrmSelect integration={integration} choice={saving ? undefined : choice} />
          {contactAttributeOrder
            .filter((attribute) => integration.contactAttributes.includes(attribute))
            .map((attribute, index) => (
              <TextInput
                key={attribute}
                data-wants-focus={(index === 0 && !startsAtLastNumber) || undefined}
                type={attribute === 'EMAIL' ? 'email' : 'text'}
                autoComplete="off"
                label={t(contactAttributeLabels[attribute])}
                placeholder={contactAttributePlaceholders[attribute]}
                required={integration.requiredContactAttributes.includes(attribute)}
                value={values[attribute]}
                errorMessage={attribute === 'EMAIL' ? emailError : undefined}
                onChange={(text) => change({ ...values, [attribute]: text })}
              />
            ))}
          <PhoneNumberInputList
            integration={integration}
            startsAtLast={startsAtLastNumber}
            phoneNumbers={values.phoneNumbers}
            setPhoneNumbers={(phoneNumbers) => change({ ...values, phoneNumbers })}
          />
          {children}
        </div>
      </DetailPageLayout>
    </Form>
  );
}

/**
 * Without a choice the select is disabled and its list is empty, but the trigger still names the
 * CRM. The form withholds the choice during a save, so that the CRM can't change under a running
 * write.
 */
const ContactCrmSelect = ({ integration, choice }: Pick<ContactFormProps, 'integration' | 'choice'>) => (
  <Select value={integration.name} disabled={!choice} onChange={(name) => choice?.onChange(name)}>
    <Select.Trigger
      label={t(k.contactDetail_selectInput_chooseCRM_label)}
      placeholder={t(k.contactDetail_selectInput_chooseCRM_placeholder)}
    >
      {integration.displayName}
    </Select.Trigger>
    <Select.List>
      {choice?.options.map(({ name, displayName }) => (
        <Select.List.Item key={name} value={name}>
          {displayName}
        </Select.List.Item>
      ))}
    </Select.List>
  </Select>
);
