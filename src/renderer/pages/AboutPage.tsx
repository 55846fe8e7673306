import { k, t, translateWithNodes } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { getPrivacyPolicyUrl, getTermsUrl } from '@/renderer/data';
import { ExternalTextLink, LinkStyle } from '@/renderer/ui';
import { PageFrame } from './PageFrame';

export const AboutPage = () => (
  <PageFrame>
    <p>
      {new Date().getFullYear()} {PlatformBridge.productName()} | Version {PlatformBridge.version()}
    </p>
    <p>
      {translateWithNodes(
        k.onboardingCreateAccount_link_tacDisclaimer_text,
        <ExternalTextLink to={getTermsUrl()} linkStyle={LinkStyle.INLINE}>
          {t(k.global_link_TermsAndConditions)}
        </ExternalTextLink>,
        <ExternalTextLink to={getPrivacyPolicyUrl()} linkStyle={LinkStyle.INLINE}>
          {t(k.global_link_privacyPolicy)}
        </ExternalTextLink>,
      )}
    </p>
  </PageFrame>
);
