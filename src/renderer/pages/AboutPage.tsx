/*
 * Shows the year, the product's name and its version, with links to the licences, the terms and
 * the privacy policy. This page has another origin than the front end, so all three links are
 * built with the front end's address.
 */
import { k, t, translateWithNodes } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { getPrivacyPolicyUrl, getTermsUrl } from '@/renderer/data';
import { ExternalTextLink, LinkSize, LinkStyle } from '@/renderer/ui';
import { PageFrame } from './PageFrame';

/** Build settings can be relative to the front end's origin, which isn't this page's. */
const rebase = (link: string, address: string) => link.replace(location.origin, new URL(address).origin);

export const AboutPage = ({ address }: { address: string }) => (
  <PageFrame>
    <p>
      {new Date().getFullYear()} {PlatformBridge.productName()} | Version {PlatformBridge.version()} |{' '}
      <ExternalTextLink
        to={new URL('/licenses.txt', address).href}
        linkStyle={LinkStyle.INLINE}
        size={LinkSize.LARGE}
      >
        Open Source
      </ExternalTextLink>
    </p>
    <p>
      {translateWithNodes(
        k.onboardingCreateAccount_link_tacDisclaimer_text,
        <ExternalTextLink
          to={rebase(getTermsUrl(), address)}
          linkStyle={LinkStyle.INLINE}
          size={LinkSize.LARGE}
        >
          {t(k.global_link_TermsAndConditions)}
        </ExternalTextLink>,
        <ExternalTextLink
          to={rebase(getPrivacyPolicyUrl(), address)}
          linkStyle={LinkStyle.INLINE}
          size={LinkSize.LARGE}
        >
          {t(k.global_link_privacyPolicy)}
        </ExternalTextLink>,
      )}
    </p>
  </PageFrame>
);
