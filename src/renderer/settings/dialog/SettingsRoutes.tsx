/*
 * Maps the part of the path below the settings dialog to the page that is drawn in it. The
 * account's flags and the plan decide whether the phone and AI routes show their page or redirect,
 * so a path that is opened without the sidebar meets the same kind of check. A closed or unknown
 * path ends at the integrations page, whose own route has no condition, so the redirect can't run
 * in a circle.
 */
import { Route, Routes, useLocation } from 'react-router';
import { AiFeatureDetailPage, SmartAnswersSetDetailPage } from '@/renderer/ai/features/AiFeatureDetailPages';
import { AiFeaturesSettingsPage } from '@/renderer/ai/features/AiFeaturesSettingsPage';
import { LabsFeatureDetailPage } from '@/renderer/ai/labs/LabsFeatureDetailPage';
import { LabsSettingsPage } from '@/renderer/ai/labs/LabsSettingsPage';
import { IntegrationDetailPage } from '@/renderer/integrations/settings/IntegrationDetailPage';
import { IntegrationFormDialog } from '@/renderer/integrations/settings/IntegrationFormDialog';
import { IntegrationsSettingsPage } from '@/renderer/integrations/settings/IntegrationsSettingsPage';
import {
  TeamsStatusSyncConnectPage,
  TeamsStatusSyncDetailPage,
} from '@/renderer/integrations/teams/TeamsStatusSyncPages';
import { planHasGrant, useAccountFeatureFlags, useCurrentUser } from '@/renderer/store';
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
  // The redirect needs an absolute target, and that depends on where the dialog is open, so it is
  // built from the current path.
  const { pathname } = useLocation();
  const { hasZelPbx } = useAccountFeatureFlags();
  // The plan alone decides here. Unlike in the sidebar, hasAiDisabled is not read.
  const hasAi = planHasGrant(useCurrentUser().getPlan(), 'CALL_BOOSTS');
  // Replaces its history entry: going back would only lead here again.
  const fallback = <NavigateOnMount to={`${buildDialogPath(pathname, 'settings')}/integrations`} replace />;
  // The splat routes also take deeper paths that no other route knows: "phone/7/x" still shows the
  // list of phones, while "phone/7" goes to the detail page. For
  // "integrations/MICROSOFT_TEAMS/detail" three routes match; the fixed segment beats ":name", and
  // that beats the splat. A new page below a section therefore needs its own route, or the list of
  // the section appears in its place.
  return (
    <Routes>
      <Route path="integrations/*" element={<IntegrationsSettingsPage />} />
      <Route path="integrations/MICROSOFT_TEAMS/connect" element={<TeamsStatusSyncConnectPage />} />
      <Route path="integrations/MICROSOFT_TEAMS/detail" element={<TeamsStatusSyncDetailPage />} />
      <Route path="integrations/:name/connect" element={<IntegrationFormDialog />} />
      <Route path="integrations/:name/detail" element={<IntegrationDetailPage />} />

      <Route path="phone/*" element={hasZelPbx ? fallback : <PhonesSettingsPage />} />
      <Route path="phone/:id" element={hasZelPbx ? fallback : <PhoneDetailPage />} />

      <Route path="ai-features/*" element={hasAi ? <AiFeaturesSettingsPage /> : fallback} />
      <Route path="ai-features/:flag" element={hasAi ? <AiFeatureDetailPage /> : fallback} />
      <Route path="ai-features/:flag/detail/:id" element={hasAi ? <SmartAnswersSetDetailPage /> : fallback} />
      <Route path="labs/*" element={<LabsSettingsPage />} />
      <Route path="labs/:flag" element={<LabsFeatureDetailPage />} />

      <Route path="audio" element={<AudioSettingsPage />} />
      <Route path="shortcuts" element={<ShortcutSettingsPage />} />
      <Route path="advanced" element={<AdvancedSettingsPage />} />
      <Route path="profile" element={<ProfileSettingsPage />} />
      <Route path="preferences" element={<PreferencesSettingsPage />} />
      <Route path="*" element={fallback} />
    </Routes>
  );
}
