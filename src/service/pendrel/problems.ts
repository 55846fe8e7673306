import { Refusal } from '../http';

/** Failures as the platform describes them; a known key lets the app say it in its own words. */
export const createProblem = (status: number, title: string, detail: string, translationKey?: string) =>
  new Refusal(status, { type: 'about:blank', title, detail, translationKey });

/** The type tells a contact form what was wrong. */
export const contactRefused = (status: number, type: string, detail: string) =>
  new Refusal(status, { type, title: 'Contact refused', detail });

export const contactNotFound = () =>
  createProblem(404, 'Contact not found', 'The CRM has no such contact', 'CONTACT_NOT_FOUND');
export const notConnected = () =>
  createProblem(400, 'Not connected', 'The integration is not connected', 'INTEGRATION_NOT_CONNECTED');
