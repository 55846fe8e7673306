/*
 * Lets the user choose the number a channel shows on outgoing calls, from a grouped list or by
 * typing one. A listed number is saved at once; typed text is held as a draft and saved after a
 * pause or when the field loses focus, provided it passes the checks. The hook keeps the
 * optimistic number, the draft and a written flag, and derives the selection from the first two.
 * onSaved runs once the write has gone through and the optimistic value has settled.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { k, t } from '@/i18n';
import {
  isAnonymousNumber,
  isDialableInput,
  isShortNumber,
  sanitizeDialInput,
  toE164,
} from '@/renderer/core/numbers/phoneNumbers';
import {
  type CallerIdOption,
  type Channel,
  callerIdOptions,
  channelSenderNumber,
  groupCallerIdOptions,
  setChannelSenderNumber,
  useCurrentUser,
} from '@/renderer/store';
import { Select, TextInput, useOptimisticValue } from '@/renderer/ui';

/**
 * Must equal the id of the custom entry in callerIdOptions, since the fallback for selected counts
 * on finding it.
 */
const CUSTOM_ID = 'custom';
const SAVE_DELAY_MS = 3000;

type SenderNumberSelectProps = { channel: Channel; onSaved: () => void };

export function SenderNumberSelect({ channel, onSaved }: SenderNumberSelectProps) {
  const { options, selected, pick, customField } = useSenderNumberChoice(channel, onSaved);
  return (
    <>
      <Select value={selected.id} onChange={pick}>
        <Select.Trigger label={t(k.callList_text_number)}>{selected.displayValue}</Select.Trigger>
        <Select.List>
          {groupCallerIdOptions(options, channel.getName()).map(({ id, displayValue, options: members }) => (
            <Select.List.ItemGroup key={id} label={displayValue && `${displayValue} (${members.length})`}>
              {members.map((option) => (
                <Select.List.Item key={option.id} value={option.id}>
                  {option.displayValue}
                </Select.List.Item>
              ))}
            </Select.List.ItemGroup>
          ))}
        </Select.List>
      </Select>
      {selected.id === CUSTOM_ID && (
        <TextInput
          type="tel"
          label={t(k.settingsPhonesDetail_changeCallerIdManually_input_description)}
          placeholder={t(k.settingsPhonesDetail_changeCallerIdManually_input_placeholder)}
          {...customField}
        />
      )}
    </>
  );
}

function useSenderNumberChoice(channel: Channel, onSaved: () => void) {
  const user = useCurrentUser();
  const region = user.getPhoneNumberRegion();
  const options = callerIdOptions(channel, region);
  /** The custom field, from the moment the user picks or edits it. */
  const [draft, setDraft] = useState<{ text: string; isUnsaved: boolean }>();
  const [isWritten, setIsWritten] = useState(false);
  const [number, save, isSaving] = useOptimisticValue(
    channelSenderNumber(channel.id, [channel], user.webUserId) ?? 'suppressed',
    async (value) => {
      await setChannelSenderNumber(user.masterSipId, channel.id, user.webUserId, value, region);
      setIsWritten(true);
    },
    {
      logMessage: 'Failed to update sender number',
      message: t(k.settingsPhonesDetail_callerId_error),
      onFailure() {
        setDraft(undefined);
        setIsWritten(false);
      },
    },
  );

  // Until the listener has brought the number, a call would still show the one before.
  const isSaved = isWritten && !isSaving;
  // Resetting isWritten first makes onSaved run once for a write, even if the caller passes a new
  // function on each render.
  useEffect(() => {
    if (!isSaved) return;
    setIsWritten(false);
    onSaved();
  }, [isSaved, onSaved]);

  const listed = findOption(options, number);
  const selected = (!draft && listed) || options.find(({ id }) => id === CUSTOM_ID)!;
  const text = draft?.text ?? (listed ? '' : number);
  const errorMessage = draft?.isUnsaved ? findProblem(text) : undefined;
  const isToSave = !!draft?.isUnsaved && !errorMessage;

  function saveDraft() {
    if (!isToSave) return;
    // The draft is marked as saved before the write, so a blur after the timer has fired doesn't
    // send the same number twice.
    setDraft({ text, isUnsaved: false });
    save(toE164(sanitizeDialInput(text), region));
  }
  // The effect event reads the newest text and region while the timer depends on the draft alone.
  // Each keystroke makes a new draft object and starts the three seconds afresh.
  const saveAfterPause = useEffectEvent(saveDraft);
  useEffect(() => {
    if (!draft?.isUnsaved) return;
    const timer = setTimeout(() => saveAfterPause(), SAVE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [draft]);

  function pick(id: string) {
    const phoneNumber = options.find((option) => option.id === id)?.phoneNumber;
    // An entry without a phoneNumber, such as the custom one, opens the field and writes nothing.
    // With isUnsaved false, an empty field shows no error before the user types.
    if (!phoneNumber) return setDraft(draft ?? { text, isUnsaved: false });
    setDraft(undefined);
    save(phoneNumber);
  }

  const customField = {
    value: text,
    errorMessage,
    onChange: (typed: string) => setDraft({ text: typed, isUnsaved: true }),
    onBlur() {
      saveDraft();
      // Left alone, the field shows the stored number again.
      if (text && !errorMessage) setDraft(undefined);
    },
  };
  return { options, selected, pick, customField };
}

/** The classic PBX's settings stored the hidden number under another word. */
const findOption = (options: CallerIdOption[], number: string) =>
  options.find(({ phoneNumber }) => phoneNumber === (isAnonymousNumber(number) ? 'suppressed' : number));

/**
 * Returns the message for text that can't be saved, or undefined. A lone "+" has no digit and
 * counts as invalid, as does an empty field; a short number gets the direct-dial message.
 */
function findProblem(text: string): string | undefined {
  const number = sanitizeDialInput(text);
  if (!isDialableInput(text) || !/\d/.test(number)) return t(k.channelSettings_customNumber_invalid_error);
  return isShortNumber(number) ? t(k.channelSettings_customNumber_directDial_error) : undefined;
}
