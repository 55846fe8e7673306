import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import type { ContactFormChanges, ContactFormValues } from '@/renderer/core/crm/contactFormValues';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { CreateContact } from '@/renderer/core/crm/createContactOnce';
import type {
  AgentConfig,
  AssistantConfig,
  AssistantResult,
  InboxEvent,
  InboxEventIdentifier,
} from '@/renderer/data';
import type { AppDispatch, RootState } from '../rootReducer';
import type { CallLogIdentifier } from './callLoggingSlice';
import { hideDialogComplete } from './dialogSlice';

export type SlideOverParams = {
  contactDetail: { contact: ContactRecord };
  /** `form` is what the user had entered when they left it to a save that then failed; its snackbar led back here. */
  contactEdit: {
    id: string;
    newPhoneNumber?: string;
    form?: { snackbarId: string | number; contact: ContactRecord; changes: ContactFormChanges };
  };
  /** `sessionId` names the call that the contact comes from, `form` is as above. */
  contactCreate: {
    phoneNumber?: string;
    sessionId?: string;
    form?: {
      snackbarId: string | number;
      crmName: string;
      values: ContactFormValues;
      isShared: boolean;
      isFavorite: boolean;
      createOnce: CreateContact;
    };
  };
  inboxEventDetail: {
    inboxEventIdentifier: InboxEventIdentifier;
    owner: string | null;
    contactId?: string;
    autoPlayVoicemail?: boolean;
    activeTab?: 'details' | 'ci';
  };
  callLogging: {
    config: { autoClose: boolean; logOnClose: boolean };
    call: CallRecord;
    callLogIdentifier: CallLogIdentifier;
  };
  channelSettings: { channelId: string };
  smartAnswers: { inboxEventIdentifier: InboxEventIdentifier; contactId?: string };
  assistantResultDetails: {
    result: AssistantResult;
    contactId?: string;
    localisedSourcePhoneNumber: string;
    sourcePhoneNumber: string;
    assistant: AssistantConfig;
    agents: AgentConfig[];
  };
  smallTalkList: { inboxEventIdentifier: InboxEventIdentifier; inboxEvent: InboxEvent; contactId?: string };
};
type SlideOverType = keyof SlideOverParams;
export type SlideOverRequest = {
  [Type in SlideOverType]: { type: Type; params: SlideOverParams[Type] };
}[SlideOverType];

type SlideoverState = {
  currentSlideover: SlideOverRequest | null;
  /** Set while the open form has text that is stored nowhere yet. Whatever takes the form's place ends this. */
  formState?: 'unsaved' | 'saving';
};

/** The call whose log the slide-over edits. */
export function getCallLogSessionId(request: SlideOverRequest | null): string | undefined {
  if (request?.type === 'callLogging') return request.params.callLogIdentifier.sessionId;
  return request?.type === 'inboxEventDetail' ? request.params.inboxEventIdentifier.docId : undefined;
}

/** The one thing that a slide-over is about. */
function getSubjectId(request: SlideOverRequest | null): string | undefined {
  if (request?.type === 'contactDetail') return request.params.contact.id;
  if (request?.type === 'channelSettings') return request.params.channelId;
  if (request?.type === 'assistantResultDetails') return request.params.result.id;
  return getCallLogSessionId(request);
}

const slideoverSlice = createSlice({
  name: 'slideover',
  initialState: { currentSlideover: null } as SlideoverState,
  reducers: {
    setCurrentSlideover: (_state, { payload }: PayloadAction<SlideOverRequest>): SlideoverState => ({
      currentSlideover: payload,
    }),
    /** With an id, only while it is about this contact, call, channel or result: a slow answer closes nothing else. */
    hideSlideover: (state, { payload: subjectId }: PayloadAction<string | undefined>): SlideoverState =>
      subjectId && subjectId !== getSubjectId(state.currentSlideover) ? state : { currentSlideover: null },
    setFormState(state, { payload }: PayloadAction<SlideoverState['formState']>) {
      state.formState = payload;
    },
  },
});

export const slideoverReducer = slideoverSlice.reducer;
export const { setCurrentSlideover, hideSlideover, setFormState } = slideoverSlice.actions;

/**
 * For what the user asks for where a dialog may be open, as on a call's card: the slide-over would open behind it, so it
 * closes. A question that the slide-over itself brings up stays.
 */
export const showSlideover =
  (request: SlideOverRequest) =>
  (dispatch: AppDispatch, getState: () => RootState): void => {
    const { currentDialog, confirmDialog } = getState().dialog;
    dispatch(setCurrentSlideover(request));
    if (currentDialog) dispatch(hideDialogComplete(currentDialog.type));
    if (confirmDialog && getState().dialog.confirmDialog === confirmDialog)
      dispatch(hideDialogComplete('confirm'));
  };

type WithSlideover = { slideover: SlideoverState };

/** Text that would be lost if something else took the form's place. What is being saved can't be. */
export const hasUnsavedContact = ({ slideover }: WithSlideover) => slideover.formState === 'unsaved';

/** Somebody may be typing in it when a call begins or ends, so the call log doesn't take its place unasked. */
export const isContactFormOpen = ({ slideover }: WithSlideover) =>
  ['contactCreate', 'contactEdit'].includes(slideover.currentSlideover?.type ?? '');

/** Text that the end of the page would take along, also while it is being saved. */
export const hasContactToLose = ({ slideover }: WithSlideover) => !!slideover.formState;

/** Right after a call its log stays open until it is pushed. */
export const isReviewingCall = ({ slideover: { currentSlideover: open } }: WithSlideover) =>
  open?.type === 'callLogging' && open.params.config.autoClose;
