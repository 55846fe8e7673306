/*
 * Shows text buttons as a table of type against state, then text and icon buttons in each size.
 * Types and sizes come from the values of their enumerations, so a new one gets its own row
 * without a change here.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Button, ButtonSize, ButtonType, IconButton } from '@/renderer/ui';
import { Line, Section } from '../Section';
import styles from './ButtonSection.module.css';

/**
 * Keys serve as column headings, values as props spread onto the button. Hover, pressed and focus
 * normally depend on the user's pointer or keyboard, so they are marked with a data attribute;
 * busy and disabled use the button's real props.
 */
const states = {
  Default: {},
  Hover: { 'data-shown': 'hover' },
  Pressed: { 'data-shown': 'pressed' },
  Focus: { 'data-shown': 'focus' },
  Busy: { loading: true },
  Disabled: { disabled: true },
};

/**
 * Both flatMap calls flatten the rows, so all cells are direct children of one container. The
 * heading row is an empty span plus six states, and each later row a label plus six buttons, seven
 * cells either way. Rows for all types come first as normal, then again as critical. Keys join
 * type, critical flag and state, because cells of different rows are siblings.
 */
export const ButtonSection = () => (
  <>
    <Section title="Buttons">
      <div className={styles.states}>
        <span />
        {Object.keys(states).map((state) => (
          <small key={state}>{state}</small>
        ))}
        {[false, true].flatMap((critical) =>
          Object.values(ButtonType).flatMap((buttonType) => [
            <small key={`${buttonType}${critical}`}>
              {critical ? `${buttonType}, critical` : buttonType}
            </small>,
            ...Object.entries(states).map(([state, props]) => (
              <Button
                key={`${buttonType}${critical}${state}`}
                buttonType={buttonType}
                critical={critical}
                {...props}
              >
                {t(critical ? k.global_button_delete_label : k.global_button_cancel_label)}
              </Button>
            )),
          ]),
        )}
      </div>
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
