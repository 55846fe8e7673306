/*
 * Query schemas for requests about an integration or one of its contacts.
 */
import { z } from 'zod';
import { zId } from '../router';

export const ofIntegration = z.object({ integrationName: zId });
export const ofContact = ofIntegration.extend({ contactId: z.string() });
