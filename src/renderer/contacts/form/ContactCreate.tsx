/*
 * Shows the form for a new contact, creates it in the chosen CRM and, if wished, adds it to the
 * favourites. The typed values and choices live here rather than in the form, and
 * `useContactSaving` runs the `create` function on submit. Along with it goes a function that
 * packs the whole state into slide-over params; when those come back as `form`, the states start
 * from them. Without a CRM that accepts new contacts, an offer to connect one appears instead.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { toContactFields, valuesOfNewContact } from '@/renderer/core/crm/contactFormValues';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { createContactOnce } from '@/renderer/core/crm/createContactOnce';
import { IntegrationErrorType } from '@/renderer/data';
import {
  appStore,
  findFavorite,
  findIntegrationByName,
  hideSlideover,
  integrationHasGrant,
  MAX_FAVORITES,
  type SlideOverParams,
  showDialog,
  toggleFavorite,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import { Checkbox, DetailPageLayout, NotificationTone, SlideOverHeader, useSnackbar } from '@/renderer/ui';
import { ConnectContactsState } from '../ConnectContactsState';
import { ContactDetailSkeleton } from './ContactDetailSkeleton';
import { ContactForm, useEscapeToCancel } from './ContactForm';
import styles from './ContactForm.module.css';
import { type FailureTexts, useContactSaving } from './useContactSaving';

const failureTexts: FailureTexts = {
  [IntegrationErrorType.CONTACT_CREATE_ERROR_CONFLICT]: k.global_notification_contactCreateConflictInCRM,
  [IntegrationErrorType.CONTACT_CREATE_ERROR_EMAIL_CONFLICT]:
    k.global_notification_contactCreateConflictInCRM,
  other: k.global_notification_errorInCRM,
};

/** Creates a contact in a CRM that the user picks. Another number, or a form that was left, starts afresh. */
export const ContactCreate = (params: SlideOverParams['contactCreate']) => (
  <NewContact key={`${params.phoneNumber} ${params.form?.snackbarId}`} {...params} />
);

/**
 * The states take `form` only as their starting value. A different one gets through because its
 * snackbar id is part of the key in `ContactCreate`, which mounts this component afresh.
 */
function NewContact({ phoneNumber, sessionId, form }: SlideOverParams['contactCreate']) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const hasRoomForFavorite = useAppSelector((state) => state.favorites.favorites.length < MAX_FAVORITES);
  const { writable, hasConnected, isLoading } = useWritableIntegrations();
  // Undefined until the user picks a CRM; the first writable one is used so far.
  const [chosenName, setChosenName] = useState(form?.crmName);
  // Held in state so that the form keeps the same starting values on every render. A restored form
  // gets its typed values in `values`, while these are worked out anew.
  const [initialValues] = useState(() => valuesOfNewContact(phoneNumber, user.getPhoneNumberRegion()));
  const [values, setValues] = useState(form?.values ?? initialValues);
  const [isShared, setIsShared] = useState(form?.isShared ?? true);
  const [isFavorite, setIsFavorite] = useState(form?.isFavorite ?? false);
  const trackCreation = ({ source }: ContactRecord) =>
    amplitudeTrack({
      name: 'Contact Created',
      properties: { contact_integration_name: source, call_id: sessionId },
    });
  const { saving, takenEmail, save } = useContactSaving(failureTexts, form?.snackbarId);
  // One function serves the form for as long as it lives and travels along in the params of a
  // restored one, so a second attempt goes through the same `createOnce` as the first.
  const [createOnce] = useState(() => form?.createOnce ?? createContactOnce(trackCreation));
  const close = () => void dispatch(hideSlideover());
  useEscapeToCancel(close);

  const headline = t(k.contactDetailCreate_title);
  // A chosen CRM can drop out of the writable ones: with B chosen and only A and C left, A is
  // used. The result is undefined only when none is writable.
  const integration = writable.find(({ name }) => name === chosenName) ?? writable[0];
  // Loading matters only while there is no CRM to show, so a later refresh doesn't take the form
  // away. Saving does replace it, and the input survives because its state is held here.
  if (saving === 'running' || (isLoading && !integration)) {
    return <ContactDetailSkeleton phoneNumbersCount={values.phoneNumbers.length} />;
  }
  // Reached when no CRM is connected or when none of the connected ones can be written to; only
  // the second case gets a title of its own.
  if (!integration) {
    return (
      <DetailPageLayout header={<SlideOverHeader headline={headline} />}>
        <ConnectContactsState
          title={hasConnected ? t(k.contactDetailCreate_title_emptyStateReadOnly) : undefined}
          onConnect={() => dispatch(showDialog({ type: 'settings', subPath: 'integrations' }))}
        />
      </DetailPageLayout>
    );
  }

  const hasScope = integration.contactAttributes.includes('SCOPE');
  // The contact has to exist before it can become a favourite, as that step needs the source and
  // id that the CRM returns. If creating fails, the error goes to the caller and the favourite is
  // skipped.
  const create = async () => {
    const fields = toContactFields(values, integration, null);
    // Set only for a CRM that knows the attribute; for others the checkbox isn't shown and its
    // value is ignored.
    if (hasScope) fields.scope = isShared ? 'SHARED' : 'PRIVATE';
    const contact = await createOnce({ integration, fields });
    // Saved for a second time, it may be one already.
    const { favorites } = appStore.getState().favorites;
    // Looking in the store after the request, not in values from the render, catches favourites
    // added in the meantime. The check matters because toggling an existing favourite would remove
    // it.
    if (isFavorite && hasRoomForFavorite && !findFavorite(favorites, contact.source, contact.id)) {
      // A contact without a number can't become a favourite. It is created all the same, and the
      // user only gets a warning.
      if (contact.phoneNumbers.length > 0) dispatch(toggleFavorite(user.id, contact));
      else showSnackbar(t(k.global_notification_contactFavoriteNeedsPhoneNumber), NotificationTone.WARNING);
    }
    return contact;
  };
  // The params for a restored form name the CRM in use, even if the user never picked one, so that
  // the same CRM is selected again.
  return (
    <ContactForm
      headline={headline}
      integration={integration}
      choice={{ options: writable, onChange: setChosenName }}
      initialValues={initialValues}
      values={values}
      takenEmail={takenEmail}
      saving={saving}
      onChange={setValues}
      onSubmit={() =>
        void save(values, integration, create, (snackbarId) => ({
          type: 'contactCreate',
          params: {
            phoneNumber,
            sessionId,
            form: { snackbarId, crmName: integration.name, values, isShared, isFavorite, createOnce },
          },
        }))
      }
      onCancel={close}
    >
      {(hasScope || hasRoomForFavorite) && (
        <div className={styles.checkboxes}>
          {hasScope && (
            <Checkbox
              label={t(k.contactDetail_checkbox_scope_label)}
              subline={t(k.contactDetail_checkbox_scope_description)}
              checked={isShared}
              onCheckedChange={setIsShared}
            />
          )}
          {hasRoomForFavorite && (
            <Checkbox
              label={t(k.contactDetail_favoriteButton_addFavorite_ariaLabel)}
              checked={isFavorite}
              onCheckedChange={setIsFavorite}
            />
          )}
        </div>
      )}
    </ContactForm>
  );
}

/** The connected CRMs that take new contacts from this user. */
function useWritableIntegrations() {
  const state = useIntegrationsState();
  // A connected CRM that isn't among the supported ones is dropped by the empty array. With A, B
  // and C connected, B unsupported and C without the write grant, only A remains.
  const writable = state.connectedIntegrations
    .flatMap(({ name }) => findIntegrationByName(state.supportedIntegrations, name) ?? [])
    .filter(
      ({ name, features }) =>
        features.includes('CONTACT_CREATE') &&
        integrationHasGrant(name, 'CONTACT_WRITE', state.grantedFeaturesByIntegration),
    );
  // `hasConnected` counts the CRMs before filtering, which tells "only read-only ones" from "none
  // at all".
  return {
    writable,
    hasConnected: state.connectedIntegrations.length > 0,
    isLoading: state.isConnectedIntegrationsFetching,
  };
}
