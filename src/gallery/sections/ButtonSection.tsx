import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Button, ButtonSize, ButtonType, IconButton } from '@/renderer/ui';
import { Line, Section } from '../Section';

const states = { idle: {}, loading: { loading: true }, disabled: { disabled: true } };

export const ButtonSection = () => (
  <>
    <Section title="Buttons">
      {Object.values(ButtonType).map((buttonType) => (
        <Line key={buttonType} label={buttonType}>
          {[false, true].map((critical) =>
            Object.entries(states).map(([state, props]) => (
              <Button key={`${state}${critical}`} buttonType={buttonType} critical={critical} {...props}>
                {t(critical ? k.global_button_delete_label : k.global_button_cancel_label)}
              </Button>
            )),
          )}
        </Line>
      ))}
    </Section>
    <Section title="Sizes">
      {Object.values(ButtonSize).map((buttonSize) => (
        <Line key={buttonSize} label={buttonSize}>
          {[ButtonType.PRIMARY, ButtonType.DEFAULT].map((buttonType) => (
            <Button key={buttonType} buttonType={buttonType} buttonSize={buttonSize}>
              <Icons.Copy />
              {t(k.global_button_copy_label)}
            </Button>
          ))}
          {Object.values(ButtonType).map((buttonType) => (
            <IconButton
              key={buttonType}
              buttonType={buttonType}
              buttonSize={buttonSize}
              icon={<Icons.Copy />}
              ariaLabel={t(k.global_button_copy_label)}
            />
          ))}
          <IconButton
            critical
            buttonType={ButtonType.QUIET}
            buttonSize={buttonSize}
            icon={<Icons.Delete />}
            ariaLabel={t(k.global_button_delete_label)}
          />
          <IconButton
            loading
            buttonSize={buttonSize}
            icon={<Icons.Copy />}
            ariaLabel={t(k.global_button_copy_label)}
          />
          <IconButton
            disabled
            showTooltipOnDisabled
            buttonSize={buttonSize}
            icon={<Icons.Copy />}
            ariaLabel={t(k.global_button_copy_label)}
          />
        </Line>
      ))}
    </Section>
  </>
);
