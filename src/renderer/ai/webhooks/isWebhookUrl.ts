import { isValidUrl, isWebAddress } from '@/renderer/contacts/webAddresses';

/** Nobody completes the address later, so it has to name its scheme. */
export const isWebhookUrl = (text: string): boolean => isWebAddress(text) && isValidUrl(text);
