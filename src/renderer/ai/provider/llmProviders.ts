/*
 * Describes the LLM providers that can be chosen and reads from the store which one applies. The
 * flags answer a single question, whether Mistral is preferred, and OpenAI is what remains.
 */
import { k } from '@/i18n';
import { useAppSelector } from '@/renderer/store';
import { MistralIcon, OpenAiIcon } from './providerLogos';

export const LLM_PROVIDERS = {
  mistral: {
    name: 'Mistral',
    Icon: MistralIcon,
    title: k.settingsLabs_settings_mistral_title,
    description: k.settingsLabs_settings_llm_provider_mistral_select_description,
  },
  openai: {
    name: 'OpenAI',
    Icon: OpenAiIcon,
    title: k.settingsLabs_settings_openai_title,
    description: k.settingsLabs_settings_llm_provider_openai_select_description,
  },
};
/**
 * Follows the keys above, so a new entry widens the type and also turns up in the select.
 */
export type LlmProvider = keyof typeof LLM_PROVIDERS;

/**
 * A flag that was never set is `undefined` and counts like `false`.
 */
export const toLlmProvider = (prefersMistral: boolean | undefined): LlmProvider =>
  prefersMistral ? 'mistral' : 'openai';

/** Who processes the user's calls: the account's choice, unless the user has a preference of their own. */
export const useLlmProvider = () =>
  useAppSelector(({ accountFeatureFlags, experimentalFlags }) =>
    toLlmProvider(
      accountFeatureFlags.hasAiProviderPreferenceMistral || experimentalFlags.hasAiProviderPreferenceMistral,
    ),
  );
