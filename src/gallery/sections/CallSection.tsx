/*
 * Shows call and dial buttons in their variants and prints the number last chosen on a split
 * button, so a click has a visible result without placing a call.
 */
import { useState } from 'react';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { type CurrentUser, CurrentUserContext } from '@/renderer/store';
import { ButtonSize, CallSplitButton, DialButton } from '@/renderer/ui';
import { Line, Section } from '../Section';

/**
 * Supplies just the region of the user, Germany, which matches the region given for both numbers
 * below.
 */
const user = { getPhoneNumberRegion: () => 'DE' } as CurrentUser;
const work = createPhoneNumberEntry('+492214710284', 'DE', 'WORK');
const mobile = createPhoneNumberEntry('+491713920017', 'DE', 'MOBILE');

export function CallSection() {
  const [dialled, setDialled] = useState('');
  // Shared by the split buttons. Props written after the spread win, so the specimen with
  // phoneNumbers={[work]} offers one number instead of two.
  const props = { phoneNumbers: [work, mobile], defaultPhoneNumber: work, onClick: setDialled };
  return (
    <CurrentUserContext value={user}>
      <Section title="Call buttons">
        <Line>
          <CallSplitButton {...props} />
          <CallSplitButton {...props} buttonSize="small" type="transfer" />
          <CallSplitButton {...props} disabled />
          <CallSplitButton {...props} phoneNumbers={[work]} />
          <DialButton buttonSize={ButtonSize.MICRO} />
          <DialButton callButtonType="accept" />
          <DialButton callButtonType="decline" />
          <DialButton dialType={null} />
          <span role="status">{dialled}</span>
        </Line>
      </Section>
    </CurrentUserContext>
  );
}
