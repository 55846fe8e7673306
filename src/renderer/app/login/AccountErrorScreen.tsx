/*
 * Shows an error with a contact link and a logout button in the login frame.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { localLogout, logout } from '@/renderer/core/auth';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { getWebAddress } from '@/renderer/core/paths';
import { Button, ExternalTextLink, LinkSize, LinkStyle } from '@/renderer/ui';
import { LoginFrame } from './LoginFrame';

/** For somebody who is signed in, but whose data doesn't come. */
export function AccountErrorScreen() {
  // Runs once on mount, as this screen takes the place of the view that was being loaded.
  useEffect(hideStartupSpinner, []);
  // If logout rejects, localLogout runs in its place, so a failed logout doesn't leave the user
  // stuck here.
  return (
    <LoginFrame>
      <p role="alert">
        {t(k.global_errorboundary_error)}{' '}
        <ExternalTextLink
          to={getWebAddress('supportRequest')}
          linkStyle={LinkStyle.INLINE}
          size={LinkSize.LARGE}
        >
          Kontakt
        </ExternalTextLink>
      </p>
      <Button onClick={() => void logout().catch(localLogout)}>{t(k.global_button_logout_label)}</Button>
    </LoginFrame>
  );
}
