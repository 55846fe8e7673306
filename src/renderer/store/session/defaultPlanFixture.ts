import { type PlanDocument, PlanId } from '@/renderer/data';

const INTEGRATIONS =
  'ACTIVE_CAMPAIGN APPTIVO CENTRALPLANNER CENTRAL_STATION_CRM CITURO CLOSE CONTACTPLUS COPPER DEV_INTEGRATION FLOWFACT FRESHCHAT FRESHDESK FRESHSALES FRESHSERVICE GOOGLE HELLOHQ HUBSPOT LEXOFFICE MOCO MSDYNAMICS OUTLOOK PARLONA PIPEDRIVE QUICKBOOKS REALLYSIMPLESYSTEMS SALESFORCE SCOPEVISIO SEVDESK SLACK TEAMGRID TEST_INTEGRATION WECLAPP XENTRAL ZENDESK ZOHO ZOHO_DESK';

/** The plan of the placeholder in the user's context. Nobody gets it, as `useCurrentUser` throws where there is no user. */
export const defaultPlanFixture: PlanDocument = {
  id: PlanId.PREMIUM_TIER_B,
  displayName: { EN: 'planid', DE: 'planid' },
  allowedIntegrations: INTEGRATIONS.split(' '),
  grants: [],
  integrationGrants: { CONTACT_READ: ['PARLONA'], CONTACT_WRITE: [], CALL_EVENT: [], TASK: [] },
};
