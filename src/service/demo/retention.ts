import type { Documents } from '../backEnd';
import { NORDHAUS } from './people';

const RETENTION_PERIODS = { unlimited: 'UNLIMITED', '30-days': 'DAYS_30', never: 'NEVER' } as const;

/** What an admin would set in the web app. Only the company on the zel PBX has the choice. */
export function setEventRetention(documents: Documents, name: keyof typeof RETENTION_PERIODS): void {
  const eventRetention = { period: RETENTION_PERIODS[name], cutoffDate: new Date(0) };
  documents.update(`Accounts/${NORDHAUS.accountId}`, { eventRetention });
}
