import { useEffect } from 'react';
import { Route, Routes } from 'react-router';
import { k, t } from '@/i18n';
import {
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
  useCallWindowPreset();
  return (
    <>
      <SetupContentLeft
        title={t(k.onboarding_v2_text_integrations_headline)}
        description={t(k.onboardingIntegrations_description_connectCRMs)}
      >
        <Routes>
          <Route path="*" element={<SetupIntegrationsList nextStep={nextStep} />} />
        </Routes>
      </SetupContentLeft>
      <SetupContentRight>
        <ContactsPicture />
      </SetupContentRight>
    </>
  );
}

function SetupIntegrationsList({ nextStep }: SetupIntegrationsStepProps) {
  useEmbeddedCrmSetupRedirect();
  return (
    <Button buttonType={ButtonType.PRIMARY} buttonSize={ButtonSize.LARGE} onClick={nextStep}>
      {t(k.global_button_saveSettingsAndStart_label)}
    </Button>
  );
}

/** Whoever connects a CRM that takes call logs wants to see the log during a call. */
function useCallWindowPreset() {
  const dispatch = useAppDispatch();
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  const granted = useCurrentUser().getPlan().integrationGrants.CALL_EVENT ?? [];
  const canLogCalls =
    connectedIntegrations.some(({ name }) => granted.includes(name)) &&
    connectedIntegrations.some(({ name }) =>
      findIntegrationByName(supportedIntegrations, name)?.features.includes(
        'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
      ),
    );

  useEffect(() => {
    if (!canLogCalls) return;
    const opensBoth = { openCallLogging: true, openContactHistory: true };
    dispatch(setCallWindowBehaviorIncoming({ ...opensBoth, focusWindow: true }));
    dispatch(setCallWindowBehaviorOutgoing({ ...opensBoth, focusWindow: false }));
  }, [dispatch, canLogCalls]);
}
