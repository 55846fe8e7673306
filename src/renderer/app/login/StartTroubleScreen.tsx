/*
 * Tells the user that the start failed and offers a way out in the login frame. The kind of
 * trouble chooses the text, and signing out goes through SignOutButton with its question.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { getWebAddress } from '@/renderer/core/paths';
import { ExternalTextLink, LinkSize, LinkStyle } from '@/renderer/ui';
import type { StartTrouble } from '../useStartTrouble';
import { LoginFrame } from './LoginFrame';
import { SignOutButton } from './SignOutButton';

/** For somebody who is signed in, but whose data doesn't come. */
export function StartTroubleScreen({ trouble }: { trouble: StartTrouble }) {
  // Runs once on mount; the spinner of the start would otherwise go on although nothing more is
  // loading.
  useEffect(hideStartupSpinner, []);
  // A database trouble has a text of its own without a contact link; any other value falls to the
  // general error with the link.
  return (
    <LoginFrame>
      {trouble === 'database' ? (
        <p role="alert">{t(k.global_errorboundary_database)}</p>
      ) : (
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
      )}
      <SignOutButton>{t(k.global_button_logout_label)}</SignOutButton>
    </LoginFrame>
  );
}
