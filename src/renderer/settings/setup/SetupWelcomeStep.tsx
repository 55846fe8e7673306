/*
 * Greets the user with a headline, three benefits and a start button, and keeps no state of its
 * own. The button calls nextStep, which Setup points at the audio step. In a CRM's frame Setup
 * begins after this screen, so it isn't shown there.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { PlatformBridge } from '@/renderer/core/platform';
import { Button, ButtonSize, ButtonType } from '@/renderer/ui';
import { WelcomePicture } from './pictures/SetupPictures';
import { SetupContentLeft, SetupContentRight } from './SetupContent';
import styles from './SetupWelcomeStep.module.css';

/**
 * The headline is handed to SetupContentLeft as HTML and reduced to spans there, while the
 * description and the benefits are rendered as plain text.
 */
export const SetupWelcomeStep = ({ nextStep }: { nextStep: () => void }) => (
  <>
    <SetupContentLeft
      title={t(k.onboarding_v2_text_welcome_headline)}
      description={t(k.onboardingWelcome_text_body, PlatformBridge.productName())}
    >
      <ul className={styles.benefits}>
        <li>
          <Icons.AiSparks size={20} />
          {t(k.onboardingWelcome_bullet_audioSettings)}
        </li>
        <li>
          <Icons.Integrations size={20} />
          {t(k.onboardingWelcome_bullet_aiFeatures)}
        </li>
        <li>
          <Icons.Inbox size={20} />
          {t(k.onboardingWelcome_bullet_connectContacts)}
        </li>
      </ul>
      <Button buttonType={ButtonType.PRIMARY} buttonSize={ButtonSize.LARGE} onClick={nextStep}>
        {t(k.onboardingWelcome_link_start)}
      </Button>
    </SetupContentLeft>
    <SetupContentRight>
      <WelcomePicture />
    </SetupContentRight>
  </>
);
