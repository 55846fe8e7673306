import { createGatewayClient } from '../http';
import { restPath } from '../paths';

type PhoneConnection = { isConnected: boolean; isUserConfigured: boolean };

/** Connects the phones of the classic PBX with the app's channels, or takes them off. */
export const phoneConnectionApi = {
  async updateConnection(phoneId: number | string, connection: PhoneConnection): Promise<void> {
    const client = await createGatewayClient();
    await client.patch(restPath`/phone/${phoneId}/connection`, connection);
  },
  enablePhoneConnection: (phoneId: number | string) =>
    phoneConnectionApi.updateConnection(phoneId, { isConnected: true, isUserConfigured: true }),
  disablePhoneConnection: (phoneId: number | string) =>
    phoneConnectionApi.updateConnection(phoneId, { isConnected: false, isUserConfigured: true }),
};
