/*
 * Renders an inline external link to the privacy policy, or to another address passed as `to`.
 */
import { k, t } from '@/i18n';
import { getPrivacyPolicyUrl } from '@/renderer/data';
import { ExternalTextLink, LinkStyle } from '@/renderer/ui';

export const PrivacyPolicyLink = ({ to = getPrivacyPolicyUrl() }: { to?: string }) => (
  <ExternalTextLink to={to} linkStyle={LinkStyle.INLINE}>
    {t(k.global_link_privacyPolicy)}
  </ExternalTextLink>
);
