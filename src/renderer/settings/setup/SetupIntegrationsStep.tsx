/*
 * Lets the user connect integrations as the wizard's last step, with the list, connect forms and
 * detail pages as routes nested in the step. The headline follows the address, while picture and
 * description stay the same. As soon as a connected CRM can take call logs, the step also presets
 * how the call window behaves.
 */
import { useEffect } from 'react';
import { Route, Routes, useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { IntegrationDetailPage } from '@/renderer/integrations/settings/IntegrationDetailPage';
import { IntegrationFormDialog } from '@/renderer/integrations/settings/IntegrationFormDialog';
import { IntegrationList } from '@/renderer/integrations/settings/IntegrationList';
import {
  TeamsStatusSyncConnectPage,
  TeamsStatusSyncDetailPage,
} from '@/renderer/integrations/teams/TeamsStatusSyncPages';
import {
  canLogCalls,
  findIntegrationByName,
  setCallWindowBehaviorIncoming,
  setCallWindowBehaviorOutgoing,
  useAppDispatch,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import { Button, ButtonSize, ButtonType } from '@/renderer/ui';
import { ContactsPicture } from './pictures/SetupPictures';
import { SetupContentLeft, SetupContentRight } from './SetupContent';
import { useEmbeddedCrmSetupRedirect } from './useEmbeddedCrmSetupRedirect';

type SetupIntegrationsStepProps = { nextStep: () => void };

export function SetupIntegrationsStep({ nextStep }: SetupIntegrationsStepProps) {
  // Covers the detail pages of Teams and of any other integration alike; the connect pages keep
  // the list's headline.
  const isDetail = useLocation().pathname.endsWith('/detail');
  useCallWindowPreset();
  // The link back from a CRM's consent page only brings the window up; kept, it would open the settings in the new app.
  useEffect(() => PlatformBridge.handleUri({}), []);
  // React Router ranks fixed segments above parameters, so the two Teams paths win over ":name"
  // wherever they stand. Any other address falls through to the list.
  return (
    <>
      <SetupContentLeft
        title={t(
          isDetail
            ? k.onboarding_v2_text_integrationsDetail_headline
            : k.onboarding_v2_text_integrations_headline,
        )}
        description={t(k.onboardingIntegrations_description_connectCRMs)}
      >
        <Routes>
          <Route path="MICROSOFT_TEAMS/connect" element={<TeamsStatusSyncConnectPage />} />
          <Route path="MICROSOFT_TEAMS/detail" element={<TeamsStatusSyncDetailPage />} />
          <Route path=":name/connect" element={<IntegrationFormDialog />} />
          <Route path=":name/detail" element={<IntegrationDetailPage nextStep={nextStep} />} />
          <Route path="*" element={<SetupIntegrationsList nextStep={nextStep} />} />
        </Routes>
      </SetupContentLeft>
      <SetupContentRight>
        <ContactsPicture />
      </SetupContentRight>
    </>
  );
}

/**
 * The redirect hook is called here and not in the step, so it runs only while the list is shown
 * and not on a connect or detail page.
 */
function SetupIntegrationsList({ nextStep }: SetupIntegrationsStepProps) {
  useEmbeddedCrmSetupRedirect();
  return (
    <>
      <IntegrationList />
      <Button buttonType={ButtonType.PRIMARY} buttonSize={ButtonSize.LARGE} onClick={nextStep}>
        {t(k.global_button_saveSettingsAndStart_label)}
      </Button>
    </>
  );
}

/** Whoever connects a CRM that takes call logs wants to see the log during a call. */
function useCallWindowPreset() {
  const dispatch = useAppDispatch();
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  // A plan without an entry for call events counts as granting none, which keeps logsCalls false.
  const granted = useCurrentUser().getPlan().integrationGrants.CALL_EVENT ?? [];
  // The plan has to grant call events to a connected integration, and a connected CRM has to be
  // able to log calls. With one CRM connected that meets both, this is true; with nothing
  // connected, both tests fail.
  const logsCalls =
    connectedIntegrations.some(({ name }) => granted.includes(name)) &&
    supportedIntegrations.some(
      (crm) => canLogCalls(crm) && findIntegrationByName(connectedIntegrations, crm.name),
    );

  // The effect depends on a boolean, not on the lists, so a further CRM connected while it is
  // already true doesn't overwrite the settings again. When it turns false, nothing is reset.
  useEffect(() => {
    if (!logsCalls) return;
    const opensBoth = { openCallLogging: true, openContactHistory: true };
    // Only an incoming call brings the window to the front; both directions open the call log and
    // the contact history.
    dispatch(setCallWindowBehaviorIncoming({ ...opensBoth, focusWindow: true }));
    dispatch(setCallWindowBehaviorOutgoing({ ...opensBoth, focusWindow: false }));
  }, [dispatch, logsCalls]);
}
