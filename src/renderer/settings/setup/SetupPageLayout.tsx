/*
 * Draws the frame around the setup screens: a title bar or wordmark on top, the screen in the
 * middle and a footer with back, progress, skip and start. It decides nothing about the wizard
 * itself; Setup and AudioSetupRoute pass in what applies, and the footer shows a control only for
 * what it was given. On mounting it also removes the startup spinner and has the window resized.
 */
import clsx from 'clsx';
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { PlatformBridge } from '@/renderer/core/platform';
import { useGuardedNavigate } from '@/renderer/store';
import { Button, ButtonType, TitleBar, useTheme, Wordmark } from '@/renderer/ui';
import styles from './SetupPageLayout.module.css';

/** What is left out isn't offered. */
type SetupFooterProps = {
  /** Counted from 1. */
  step?: number;
  /**
   * Setup leaves this out on the first step the user may see, which is the second one in a CRM's
   * frame.
   */
  backRoute?: string;
  skipRoute?: string;
  /**
   * Setup passes it only on the last step; AudioSetupRoute passes it from the start.
   */
  openApp?: () => void;
  /**
   * Puts the start button into its loading state while the setup is being completed.
   */
  isFinishing: boolean;
};

/** The frame of every setup screen. */
export function SetupPageLayout({ children, ...footer }: SetupFooterProps & { children: ReactNode }) {
  // Only the desktop app on Linux gets the drawn title bar; everywhere else the wordmark takes its
  // place.
  const hasTitleBar = PlatformBridge.platform() === 'desktop' && PlatformBridge.os() === 'linux';
  // Until the setup has loaded, the page has nothing else to show.
  useLayoutEffect(hideStartupSpinner, []);
  // void discards the call's result, because React would take a returned value for the effect's
  // cleanup.
  useEffect(() => void PlatformBridge.window.resizeWindow(), []);
  return (
    <div className={styles.window} data-theme={useTheme()}>
      {hasTitleBar ? (
        <TitleBar windowType="main" setup />
      ) : (
        <header className={styles.header}>
          <Wordmark height={20} />
        </header>
      )}
      <div className={styles.sheet}>
        <main className={styles.content}>{children}</main>
        {/* Each step has buttons of its own, so that a double-click on "Go back" goes back once. */}
        <SetupFooter key={footer.step} {...footer} />
      </div>
    </div>
  );
}

/**
 * The three columns are rendered even when empty, so the stepper's place doesn't depend on which
 * buttons are there.
 */
function SetupFooter({ step, backRoute, skipRoute, openApp, isFinishing }: SetupFooterProps) {
  const navigate = useGuardedNavigate();

  // Skipping is tracked apart from the step's own button, which also moves on but sends no such
  // event from here.
  function skip(route: string) {
    amplitudeTrack({ name: 'App Setup Step Skipped' });
    navigate(route, false);
  }

  return (
    <footer className={styles.footer}>
      <div>
        {backRoute && (
          <Button
            id="setupWindowFooter"
            buttonType={ButtonType.QUIET}
            onClick={() => navigate(backRoute, false)}
          >
            <Icons.NavigateBack size={20} />
            {t(k.global_button_goBack_alt)}
          </Button>
        )}
      </div>
      <div>{step && <SetupStepper currentStep={step} />}</div>
      <div className={styles.forward}>
        {skipRoute && (
          <Button buttonType={ButtonType.QUIET} onClick={() => skip(skipRoute)}>
            {t(k.onboarding_button_skipStep_label)}
            <Icons.NavigateNext size={20} />
          </Button>
        )}
        {openApp && (
          <Button buttonType={ButtonType.QUIET} loading={isFinishing} onClick={openApp}>
            {t(k.onboardingFinished_button_startApp_label)}
            <Icons.NavigateNext size={20} />
          </Button>
        )}
      </div>
    </footer>
  );
}

/**
 * Has to have as many entries as Setup has steps, as it gives both the dots and the total in the
 * label.
 */
const STEP_NUMBERS = [1, 2, 3];

/**
 * The dots are one image to a screen reader, which reads the label instead. Step 2 gives "2 / 3"
 * with the first two dots marked as reached.
 */
const SetupStepper = ({ currentStep }: { currentStep: number }) => (
  <div className={styles.stepper} role="img" aria-label={`${currentStep} / ${STEP_NUMBERS.length}`}>
    {STEP_NUMBERS.map((step) => (
      <span key={step} className={clsx(styles.dot, step <= currentStep && styles.reached)} />
    ))}
  </div>
);
