/*
 * Keeps the list of webhook configurations in step with the account settings. Deleting and
 * updating write the document first and change the list only when that write has resolved, so a
 * rejected one leaves the list as it was. Loading replaces the list whole.
 */
import { createAsyncThunk, createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { WebhookConfigDocument } from '@/renderer/data';
import { deleteWebhookConfig as deleteDocument, setWebhookConfig } from '../documents/accountSettings';

export type WebhookConfig = WebhookConfigDocument & { id: string };
type WebhookAddress = { accountId: string; webhookConfigId: string };

export const deleteWebhookConfig = createAsyncThunk(
  'webhooks/deleteWebhookConfig',
  async ({ accountId, webhookConfigId }: WebhookAddress) => {
    await deleteDocument(accountId, webhookConfigId);
    // The reducer gets only this id to find the entry that has to go.
    return webhookConfigId;
  },
);

export const updateWebhookConfig = createAsyncThunk(
  'webhooks/updateWebhookConfig',
  async ({
    accountId,
    webhookConfigId,
    webhookConfig,
  }: WebhookAddress & { webhookConfig: WebhookConfigDocument }): Promise<WebhookConfig> => {
    await setWebhookConfig(accountId, webhookConfigId, webhookConfig);
    // The id comes last, so it wins over one that the config itself may carry.
    return { ...webhookConfig, id: webhookConfigId };
  },
);

const webhooksSlice = createSlice({
  name: 'webhooks',
  initialState: { webhookConfigs: [] as WebhookConfig[] },
  reducers: {
    loadWebhookConfigs: (_state, { payload }: PayloadAction<WebhookConfig[]>) => ({
      webhookConfigs: payload,
    }),
  },
  extraReducers: (builder) =>
    builder
      .addCase(deleteWebhookConfig.fulfilled, (state, { payload }) => {
        state.webhookConfigs = state.webhookConfigs.filter(({ id }) => id !== payload);
      })
      .addCase(updateWebhookConfig.fulfilled, (state, { payload }) => {
        const index = state.webhookConfigs.findIndex(({ id }) => id === payload.id);
        // A known id is replaced in its place, an unknown one appended: with three entries and
        // index -1 the splice starts at 3, where there is nothing to remove.
        state.webhookConfigs.splice(index < 0 ? state.webhookConfigs.length : index, 1, payload);
      }),
});

export const webhooksReducer = webhooksSlice.reducer;
export const { loadWebhookConfigs } = webhooksSlice.actions;
