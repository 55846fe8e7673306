import { Route, Routes, useLocation } from 'react-router';
import { IntegrationDetailPage } from '@/renderer/integrations/settings/IntegrationDetailPage';
import { IntegrationFormDialog } from '@/renderer/integrations/settings/IntegrationFormDialog';
import { IntegrationsSettingsPage } from '@/renderer/integrations/settings/IntegrationsSettingsPage';
import {
  TeamsStatusSyncConnectPage,
  TeamsStatusSyncDetailPage,
} from '@/renderer/integrations/teams/TeamsStatusSyncPages';
import { useAccountFeatureFlags } from '@/renderer/store';
import { buildDialogPath, NavigateOnMount } from '@/renderer/ui';
import { AdvancedSettingsPage } from '../advanced/AdvancedSettingsPage';
import { AudioSettingsPage } from '../audio/AudioSettingsPage';
import { PhoneDetailPage } from '../phones/PhoneDetailPage';
import { PhonesSettingsPage } from '../phones/PhonesSettingsPage';
import { PreferencesSettingsPage } from '../preferences/PreferencesSettingsPage';
import { ProfileSettingsPage } from '../profile/ProfileSettingsPage';
import { ShortcutSettingsPage } from '../shortcuts/ShortcutSettingsPage';

/** The pages of the settings. The most specific path wins, wherever it stands. */
export function SettingsRoutes() {
  const { pathname } = useLocation();
  const { hasZelPbx } = useAccountFeatureFlags();
  // Replaces its history entry: going back would only lead here again.
  const fallback = <NavigateOnMount to={`${buildDialogPath(pathname, 'settings')}/integrations`} replace />;
  return (
    <Routes>
      <Route path="integrations/*" element={<IntegrationsSettingsPage />} />
      <Route path="integrations/MICROSOFT_TEAMS/connect" element={<TeamsStatusSyncConnectPage />} />
      <Route path="integrations/MICROSOFT_TEAMS/detail" element={<TeamsStatusSyncDetailPage />} />
      <Route path="integrations/:name/connect" element={<IntegrationFormDialog />} />
      <Route path="integrations/:name/detail" element={<IntegrationDetailPage />} />

      <Route path="phone/*" element={hasZelPbx ? fallback : <PhonesSettingsPage />} />
      <Route path="phone/:id" element={hasZelPbx ? fallback : <PhoneDetailPage />} />

      <Route path="audio" element={<AudioSettingsPage />} />
      <Route path="shortcuts" element={<ShortcutSettingsPage />} />
      <Route path="advanced" element={<AdvancedSettingsPage />} />
      <Route path="profile" element={<ProfileSettingsPage />} />
      <Route path="preferences" element={<PreferencesSettingsPage />} />
      <Route path="*" element={fallback} />
    </Routes>
  );
}
