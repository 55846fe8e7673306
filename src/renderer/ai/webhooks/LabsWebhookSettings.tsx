/*
 * Draws the settings for the labs webhook: a warning, the list with its editable entry, and the
 * buttons to save or cancel. All state comes from useWebhookConfigs, and the fields hold none of
 * their own: each change goes up as a whole configuration and comes back as a prop. Nothing typed
 * is written until the save button is pressed, while deleting takes effect separately.
 */
import { k, t } from '@/i18n';
import { WebhookPayloadType } from '@/renderer/data';
import type { WebhookConfig } from '@/renderer/store';
import {
  Button,
  ButtonType,
  ExternalTextLink,
  InlineBanner,
  NotificationTone,
  RadioGroup,
  RadioGroupItem,
  RichText,
  SettingsSection,
  TextInput,
} from '@/renderer/ui';
import { EditableItem, EditableItemList } from '../shared/EditableItemList';
import { LoadError } from '../shared/LoadError';
import { useWebhookConfigs } from './useWebhookConfigs';
import styles from './webhooks.module.css';

/**
 * Passed to the list as its maximum number of items.
 */
const MAX_WEBHOOKS = 1;

/** The webhook of an account on the classic PBX. */
export function LabsWebhookSettings() {
  const webhooks = useWebhookConfigs();
  // While a save runs, the fields and the cancel button are disabled and a click on delete does
  // nothing, so the list can't change under the write.
  const { isSaving } = webhooks;
  // Line breaks are taken out of the translated banner text, so "a<br/>b" becomes "ab". A reload
  // function exists just after a failed load, and then the error view takes the place of the list.
  // The two buttons appear once the edited list differs from the stored one, and go away again
  // when the edits are undone by hand.
  return (
    <>
      <InlineBanner
        tone={NotificationTone.WARNING}
        message={
          <RichText
            html={t(k.settingsLabs_settings_webhook_settings_banner_text).replace(/<br\/>|\n/g, '')}
            className={styles.notes}
          />
        }
      />
      <SettingsSection
        title={t(k.settingsLabs_settings_webhook_settings_list_title)}
        badge={
          <ExternalTextLink to={t(k.settingsLabs_settings_webhook_settings_documentation_url)}>
            {t(k.settingsLabs_settings_webhook_settings_documentation_title)}
          </ExternalTextLink>
        }
      >
        {webhooks.reload ? (
          <LoadError onRetry={webhooks.reload} />
        ) : (
          <EditableItemList
            addLabel={t(k.settingsLabs_settings_webhook_settings_add_webhook)}
            addItem={webhooks.add}
            maxItems={MAX_WEBHOOKS}
          >
            {webhooks.configs.map((config) => (
              <EditableItem
                key={config.id}
                deleteLabel={t(k.settingsLabs_settings_webhook_settings_delete_button_text)}
                onDelete={() => !isSaving && webhooks.remove(config.id)}
              >
                <WebhookFields
                  config={config}
                  isInvalid={webhooks.invalidIds.includes(config.id)}
                  disabled={isSaving}
                  onChange={webhooks.change}
                />
              </EditableItem>
            ))}
          </EditableItemList>
        )}
      </SettingsSection>
      {webhooks.hasChanges && (
        <div className={styles.buttons}>
          <Button disabled={isSaving} onClick={webhooks.discardEdits}>
            {t(k.global_button_cancel_alt)}
          </Button>
          <Button buttonType={ButtonType.PRIMARY} loading={isSaving} onClick={webhooks.save}>
            {t(k.global_button_save_label)}
          </Button>
        </div>
      )}
    </>
  );
}

type WebhookFieldsProps = {
  /**
   * The edited version, which may not be stored yet.
   */
  config: WebhookConfig;
  /**
   * Set by the last attempt to save and cleared as soon as this entry is changed.
   */
  isInvalid: boolean;
  disabled: boolean;
  /**
   * Takes the complete configuration and not just the changed field, as the entry is replaced by
   * its id.
   */
  onChange: (config: WebhookConfig) => void;
};

/**
 * Spreading the configuration into each change carries its id, method and headers along, although
 * they have no field here. Dropping them would break the match by id or lose the headers on
 * saving.
 */
function WebhookFields({ config, isInvalid, disabled, onChange }: WebhookFieldsProps) {
  // Serves both as the placeholder and as the accessible name, because the input has no visible
  // label.
  const example = t(k.settingsLabs_settings_webhook_settings_input_placeholder);
  const legend = t(k.settingsLabs_settings_webhook_settings_payload_type_legend);
  // A configuration without a payload type shows JSON as chosen, the same default that is used on
  // saving. Showing it does not write it into the configuration, so opening the page does not
  // count as a change. An entry with an empty address, such as one just added, asks for the focus.
  return (
    <div>
      <TextInput
        value={config.url}
        ariaLabel={example}
        placeholder={example}
        autoFocus={!config.url}
        disabled={disabled}
        errorMessage={isInvalid ? t(k.settingsLabs_settings_webhook_settings_invalid_url_text) : undefined}
        onChange={(url) => onChange({ ...config, url })}
      />
      <h3 className={styles.legend}>{legend}</h3>
      <RadioGroup
        ariaLabel={legend}
        value={config.payload_type ?? WebhookPayloadType.JSON}
        onValueChange={(type) => onChange({ ...config, payload_type: type })}
      >
        <RadioGroupItem
          value={WebhookPayloadType.JSON}
          label={t(k.settingsLabs_settings_webhook_settings_payload_type_json_name)}
          description={t(k.settingsLabs_settings_webhook_settings_payload_type_json_description)}
          disabled={disabled}
        />
        <RadioGroupItem
          value={WebhookPayloadType.VCON}
          label={t(k.settingsLabs_settings_webhook_settings_payload_type_vcon_name)}
          description={t(k.settingsLabs_settings_webhook_settings_payload_type_vcon_description)}
          disabled={disabled}
        />
      </RadioGroup>
    </div>
  );
}
