import { useQueryClient } from '@tanstack/react-query';
import EventEmitter from 'eventemitter3';
import pLimit from 'p-limit';
import { useEffect, useRef, useState } from 'react';
import { k, type TranslationEntry, t } from '@/i18n';
import { readLoginUserId } from '@/renderer/core/auth';
import { type ContactFormValues, hasTooManyNumbers } from '@/renderer/core/crm/contactFormValues';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getPlatformErrorType, isNotFoundError } from '@/renderer/core/crm/platformErrors';
import { IntegrationErrorType, type SupportedIntegration } from '@/renderer/data';
import {
  type AppDispatch,
  hasUnsavedContact,
  type RootState,
  type SlideOverRequest,
  setCurrentSlideover,
  setFormState,
  showSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import {
  askBeforeReload,
  Button,
  ButtonSize,
  NotificationTone,
  useEmitterEvent,
  useIsMounted,
  useReloadQuestion,
  useSnackbar,
} from '@/renderer/ui';
import { contactQuery } from '../useContactById';
import { replaceInContactPages } from '../useContactPages';

/** After this time the user is told that the CRM is slow, and gets the form back. */
const PATIENCE_MS = 10_000;

/** The request that brings a form back with what was in it, in place of that snackbar. */
type LeftForm = (snackbarId: string | number) => SlideOverRequest;

/** Once a contact is `saved`, what was entered about it before is out of date. */
const contactEvents = new EventEmitter<{ saved: (contactId: string) => void }>();

export type FailureTexts = Partial<Record<string, TranslationEntry>> & { other: TranslationEntry };

const commonFailureTexts: Partial<Record<string, TranslationEntry>> = {
  [IntegrationErrorType.CONTACT_ERROR_TOO_MANY_NUMBERS]: k.global_notification_contactErrorTooManyNumbers,
  [IntegrationErrorType.CONTACT_ERROR_INVALID_PHONE_TYPE]: k.global_notification_contactErrorInvalidPhoneType,
  [IntegrationErrorType.CONTACT_CREATE_ERROR_FORBIDDEN]: k.global_notification_contactErrorForbidden,
};

export type SavingState = 'running' | 'slow';

/**
 * Runs a form's write and then shows the saved contact. After a failure the form stays as it is; if the user has left it,
 * a snackbar brings it back, whose id the form then passes here. `changedId` is that of a contact that exists already.
 *
 * A slow write goes on, and the next one waits for it.
 */
export function useContactSaving(
  failureTexts: FailureTexts,
  snackbarId: string | number | undefined,
  changedId?: string,
) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const client = useQueryClient();
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const [saving, setSaving] = useState<SavingState>();
  const [inTurn] = useState(() => pLimit(1));
  const latestSave = useRef<symbol>(undefined);
  const [takenEmail, setTakenEmail] = useState<string>();
  const isMounted = useIsMounted();

  useEffect(() => {
    if (snackbarId === undefined) return;
    closeSnackbar(snackbarId);
    dispatch(setFormState('unsaved'));
  }, [snackbarId, closeSnackbar, dispatch]);

  const fail = (text: TranslationEntry, leftForm?: LeftForm) =>
    void showSnackbar(
      t(text),
      NotificationTone.CRITICAL,
      leftForm && {
        duration: Number.POSITIVE_INFINITY,
        renderActions(id) {
          // The same request for a second click, which then changes nothing.
          const request = leftForm(id);
          return (
            <WayBack
              contactId={changedId}
              onClick={() => dispatch(showSlideover(request))}
              onOutdated={() => closeSnackbar(id)}
            />
          );
        },
      },
    );

  async function save(
    values: ContactFormValues,
    integration: SupportedIntegration,
    write: () => Promise<ContactRecord>,
    form: LeftForm,
  ): Promise<void> {
    if (saving === 'running') return;
    if (hasTooManyNumbers(values, integration)) return fail(k.global_notification_contactErrorTooManyNumbers);
    const thisSave = Symbol();
    latestSave.current = thisSave;
    const isLatest = () => latestSave.current === thisSave;
    setSaving('running');
    dispatch(setFormState('saving'));
    const patience = setTimeout(() => isLatest() && setSaving('slow'), PATIENCE_MS);
    // Also once the user has left the form.
    const stopAsking = askBeforeReload();
    let isOutdated = false;
    const followSaves = (contactId: string) => {
      isOutdated ||= contactId === changedId;
    };
    contactEvents.on('saved', followSaves);
    try {
      const contact = await inTurn(write);
      if (!isLatest()) return;
      contactEvents.emit('saved', contact.id);
      // The CRM reports the change later; an edit that follows at once must not start from the old fields.
      client.setQueryData(contactQuery([integration], contact.id).queryKey, contact);
      replaceInContactPages(client, contact.id, contact);
      dispatch(showSavedContact(contact, isMounted()));
    } catch (error) {
      if (!isLatest()) return;
      const leftForm = isMounted() ? undefined : form;
      if (!leftForm) dispatch(setFormState('unsaved'));
      // Whoever signs in next has nothing to do with it.
      else if (isOutdated || readLoginUserId() !== user.id) return;
      if (isNotFoundError(error)) return fail(k.global_pendrel_CONTACT_NOT_FOUND, leftForm);
      const type = getPlatformErrorType(error) ?? 'other';
      if (type === IntegrationErrorType.CONTACT_CREATE_ERROR_EMAIL_CONFLICT) setTakenEmail(values.EMAIL);
      fail(failureTexts[type] ?? commonFailureTexts[type] ?? failureTexts.other, leftForm);
    } finally {
      contactEvents.off('saved', followSaves);
      stopAsking();
      clearTimeout(patience);
      if (isLatest()) setSaving(undefined);
    }
  }
  return { saving, takenEmail, save };
}

type WayBackProps = { contactId?: string; onClick: () => void; onOutdated: () => void };

/** As long as it shows, the form's text is nowhere else. */
function WayBack({ contactId, onClick, onOutdated }: WayBackProps) {
  useReloadQuestion(true);
  useEmitterEvent(contactEvents, 'saved', (savedId) => {
    if (savedId === contactId) onOutdated();
  });
  return (
    <Button buttonSize={ButtonSize.SMALL} onClick={onClick}>
      {t(k.appMenu_contextButton_show)}
    </Button>
  );
}

/** In place of the form, or of the contact's old fields when the user has gone back to those meanwhile. */
const showSavedContact =
  (contact: ContactRecord, isFormOpen: boolean) => (dispatch: AppDispatch, getState: () => RootState) => {
    // Whoever has typed on while it was saved goes on in the form.
    if (hasUnsavedContact(getState())) return;
    const open = getState().slideover.currentSlideover;
    const isShown = open?.type === 'contactDetail' && open.params.contact.id === contact.id;
    if (isFormOpen || isShown) dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
  };
