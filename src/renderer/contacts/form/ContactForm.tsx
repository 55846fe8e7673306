import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import {
  contactAttributeLabels,
  contactAttributeOrder,
  contactAttributePlaceholders,
} from '@/renderer/core/crm/contactLabels';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { translatePhoneNumberLabel } from '@/renderer/core/numbers/phoneNumberLabels';
import type { SupportedIntegration } from '@/renderer/data';
import { setCurrentSlideover, useAppDispatch } from '@/renderer/store';
import {
  Button,
  ButtonType,
  DetailPageLayout,
  Form,
  NotificationTone,
  SlideOverHeader,
  TextInput,
  useHotkey,
  useSnackbar,
} from '@/renderer/ui';
import styles from './ContactForm.module.css';
import type { ContactFormValues } from './contactFormValues';

type ContactFormProps = {
  headline: string;
  /** The CRM decides which fields there are. */
  integration: SupportedIntegration;
  initialValues: ContactFormValues;
  save: (values: ContactFormValues) => Promise<ContactRecord>;
  failureText: string;
  /** The field to begin with. */
  focus?: 'first' | 'last';
  onCancel: () => void;
};

const FOCUS_DELAY_MS = 250;

/** Waits until the slide-over has come to rest. */
function useFocusOnOpen(field: 'first' | 'last') {
  const fields = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const timer = setTimeout(() => {
      const inputs = fields.current?.querySelectorAll('input') ?? [];
      inputs[field === 'first' ? 0 : inputs.length - 1]?.focus();
    }, FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [field]);
  return fields;
}

/** Writes a contact into its CRM, then shows it. */
export function ContactForm({
  headline,
  integration,
  initialValues,
  save,
  failureText,
  focus = 'first',
  onCancel,
}: ContactFormProps) {
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const [values, setValues] = useState(initialValues);
  const [isSaving, setIsSaving] = useState(false);
  const fields = useFocusOnOpen(focus);
  useHotkey('esc', onCancel, { enableOnFormTags: ['input'] });

  const submit = async () => {
    if (isSaving) return;
    setIsSaving(true);
    try {
      const contact = await save(values);
      dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
    } catch {
      showSnackbar(failureText, NotificationTone.CRITICAL);
      setIsSaving(false);
    }
  };
  const changeNumber = (changedId: string, text: string) => {
    const phoneNumbers = values.phoneNumbers.map((row) => (row.id === changedId ? { ...row, text } : row));
    setValues({ ...values, phoneNumbers });
  };

  return (
    <Form onSubmit={() => void submit()} className={styles.form}>
      <DetailPageLayout
        header={<SlideOverHeader headline={headline} />}
        footer={
          <div className={styles.buttons}>
            <Button buttonType={ButtonType.QUIET} onClick={onCancel}>
              {t(k.global_button_cancel_label)}
            </Button>
            <Button type="submit" buttonType={ButtonType.PRIMARY} loading={isSaving}>
              {t(k.global_button_save_label)}
            </Button>
          </div>
        }
      >
        <div ref={fields} className={styles.fields}>
          {contactAttributeOrder
            .filter((attribute) => integration.contactAttributes.includes(attribute))
            .map((attribute) => (
              <TextInput
                key={attribute}
                type={attribute === 'EMAIL' ? 'email' : 'text'}
                label={t(contactAttributeLabels[attribute])}
                placeholder={contactAttributePlaceholders[attribute]}
                required={integration.requiredContactAttributes.includes(attribute)}
                value={values[attribute]}
                onChange={(text) => setValues({ ...values, [attribute]: text })}
              />
            ))}
          {values.phoneNumbers.map(({ id, label, text }) => (
            <TextInput
              key={id}
              type="tel"
              label={translatePhoneNumberLabel(label)}
              value={text}
              onChange={(changed) => changeNumber(id, changed)}
            />
          ))}
        </div>
      </DetailPageLayout>
    </Form>
  );
}
