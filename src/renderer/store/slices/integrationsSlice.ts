/*
 * Holds the integrations that can be connected, those that are, and the features granted for them.
 * The supported list starts with the built-in catalogue, so there is something to show before a
 * loaded list replaces it. Grants arrive by feature and are turned round here, to be looked up by
 * integration.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { ConnectedIntegration, SupportedIntegration } from '@/renderer/data';
import { BUILTIN_INTEGRATION_CATALOGUE } from '@/renderer/data/integrationCatalogue';

export type IntegrationsState = {
  supportedIntegrations: SupportedIntegration[];
  connectedIntegrations: ConnectedIntegration[];
  /** True until the first list arrives: until then the connected integrations are unknown. */
  isConnectedIntegrationsFetching: boolean;
  pendingIntegrations: string[];
  grantedFeaturesByIntegration: Record<string, string[]>;
  grantedFeatures: string[];
};

const initialState: IntegrationsState = {
  supportedIntegrations: BUILTIN_INTEGRATION_CATALOGUE,
  connectedIntegrations: [],
  isConnectedIntegrationsFetching: true,
  pendingIntegrations: [],
  grantedFeaturesByIntegration: {},
  grantedFeatures: [],
};

const integrationsSlice = createSlice({
  name: 'integrations',
  initialState,
  reducers: {
    loadSupportedIntegrations(state, { payload }: PayloadAction<SupportedIntegration[]>) {
      state.supportedIntegrations = payload;
    },
    loadConnectedIntegrations(state, { payload }: PayloadAction<ConnectedIntegration[]>) {
      state.connectedIntegrations = payload;
      // An empty list ends the fetching too: it means that nothing is connected.
      state.isConnectedIntegrationsFetching = false;
    },
    /** `grants` are the plan's: each grant with the names of the integrations that it covers. */
    loadGrantedFeatures(
      state,
      {
        payload,
      }: PayloadAction<{ grants: Record<string, string[]>; supportedIntegrations: { name: string }[] }>,
    ) {
      const grants = Object.entries(payload.grants);
      // Grants `{ a: ['CRM'], b: [] }` with 'CRM' supported give `{ CRM: ['a'] }`. A supported
      // integration without grants gets an empty list. The names come from the payload, not from
      // `supportedIntegrations` in the state, so a new supported list changes nothing here until
      // grants are loaded again.
      state.grantedFeaturesByIntegration = Object.fromEntries(
        payload.supportedIntegrations.map(({ name }) => [
          name,
          grants.filter(([, integrations]) => integrations.includes(name)).map(([grant]) => grant),
        ]),
      );
      // Counts a grant for any integration, even one that isn't supported; in the example this
      // gives `['a']`, as 'b' covers none.
      state.grantedFeatures = grants
        .filter(([, integrations]) => integrations.length > 0)
        .map(([grant]) => grant);
    },
  },
});

export const integrationsReducer = integrationsSlice.reducer;
export const { loadSupportedIntegrations, loadConnectedIntegrations, loadGrantedFeatures } =
  integrationsSlice.actions;
