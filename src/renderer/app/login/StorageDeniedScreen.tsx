import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { PlatformBridge } from '@/renderer/core/platform';
import { getWorkspaceBaseUrl } from '@/renderer/data';
import { Button, ButtonType } from '@/renderer/ui';
import { LoginFrame } from './LoginFrame';

/** For a CRM's frame where the browser blocks all storage: no login could be kept there. */
export function StorageDeniedScreen() {
  useEffect(hideStartupSpinner, []);
  return (
    <LoginFrame title={t(k.avatarPopover_missingPermission_title)}>
      <Button
        buttonType={ButtonType.PRIMARY}
        onClick={() => PlatformBridge.openInBrowser(getWorkspaceBaseUrl())}
      >
        {t(k.desktop_login_redirect_open_app_button)}
      </Button>
    </LoginFrame>
  );
}
