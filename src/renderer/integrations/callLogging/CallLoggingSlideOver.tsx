import { k, t } from '@/i18n';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import { hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { hideSlideover, type SlideOverParams, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { DetailPageLayout, ProfileBlock, SlideOverHeader, SlideOverSection, useHotkey } from '@/renderer/ui';
import styles from './CallLoggingSlideOver.module.css';

/** The record that the user keeps of a call. */
export function CallLoggingSlideOver({ call }: SlideOverParams['callLogging']) {
  const dispatch = useAppDispatch();
  const region = useCurrentUser().getPhoneNumberRegion();
  const { initialParticipant } = call;
  const { phoneNumber, contact } = initialParticipant;
  const unknownType = hasAnonymousNumber(initialParticipant) ? 'anonymous' : 'unknown';
  useHotkey('esc', () => void dispatch(hideSlideover()));
  return (
    <DetailPageLayout header={<SlideOverHeader headline={t(k.callLogging_slideover_headline)} />}>
      <SlideOverSection className={styles.party}>
        <ProfileBlock
          {...displayTitleFor(phoneNumber, contact, null, region)}
          avatar={{ type: contact ? 'contact' : unknownType, src: contact?.avatarUrl }}
        />
      </SlideOverSection>
    </DetailPageLayout>
  );
}
