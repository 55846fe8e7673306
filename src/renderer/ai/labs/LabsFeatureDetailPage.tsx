/*
 * Renders the detail page of a labs feature, chosen by the route's flag from the labs list alone.
 * An unknown flag leads back to the labs page.
 */
import { useParams } from 'react-router';
import { k, t } from '@/i18n';
import { BackLink, NavigateOnMount, SettingsPageFrame } from '@/renderer/ui';
import { labsFeatures } from '../features/aiFeatures';
import { useIsFeatureOffered } from '../features/useIsFeatureOffered';
import { useSettingsPath } from '../shared/useSettingsPath';
import { LabsWebhookSettings } from '../webhooks/LabsWebhookSettings';

export function LabsFeatureDetailPage() {
  const { flag } = useParams();
  const labsPath = useSettingsPath('labs');
  const isOffered = useIsFeatureOffered();
  const feature = labsFeatures.find((each) => each.flag === flag);
  if (!feature) return <NavigateOnMount to={labsPath} replace />;
  // Only the webhook has settings here. For another labs feature, or a user who isn't offered the
  // webhook, the back link stands alone.
  return (
    <>
      <BackLink
        id="settings-labs-detail-back-button"
        to={labsPath}
        text={t(k.settingsLabs_settings_detail_back_button_text)}
      />
      {flag === 'hasWebhook' && isOffered(feature) && (
        <SettingsPageFrame title={t(feature.title)}>
          <LabsWebhookSettings />
        </SettingsPageFrame>
      )}
    </>
  );
}
