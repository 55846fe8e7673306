/*
 * Shows the parts of the interface that open above a page or fill much of it, each with buttons or
 * fixed data that bring it into a given state. The outer component supplies what the specimens
 * lean on: a current user, a snackbar provider and the dialog routes. Dialogs are opened by
 * dispatching to the store, snackbars through the hook of their provider, and the slide-over by
 * local state. Snackbars and banners draw on one shared list of notices, so a change there shows
 * up in both.
 */
import { type ReactNode, useState } from 'react';
import { ThreadEmptyIllustration } from '@/renderer/assets/illustrations';
import { wait } from '@/renderer/core/waiting';
import {
  type ConfirmDialogParams,
  type CurrentUser,
  CurrentUserContext,
  type RoutedDialogType,
  resolveUserLanguage,
  showDialog,
  useAppDispatch,
} from '@/renderer/store';
import {
  Button,
  ButtonSize,
  DetailPageLayout,
  DialogRoutes,
  EmptyState,
  ErrorFallbackPage,
  FeatureHint,
  InlineBanner,
  NotificationTone,
  ShortcutHint,
  SlideOverHeader,
  SlideOverLayout,
  SlideOverSection,
  SnackbarProvider,
  TextArea,
  TitleBar,
  useShortcut,
  useSnackbar,
} from '@/renderer/ui';
import { Half, Line, Section } from './Section';
import styles from './Surfaces.module.css';

/**
 * Holds just a few fields, and the cast hides from the compiler that the rest are absent. A
 * component below the provider that reads another field gets undefined, and calling an absent
 * method throws, so extend this object when a new specimen needs more of the user.
 */
const user = {
  id: 'gallery',
  email: 'jana@parlona.example',
  firstName: 'Jana',
  lastName: 'Petersen',
  product: 'parlona',
  getPlan: () => ({ id: 'TEST' }),
  // Resolved from a constant, so the user's locale stays the same whichever language is chosen in
  // the gallery header.
  getLocale: () => resolveUserLanguage('en-GB'),
} as CurrentUser;

/** Dialogs, slide-overs, notices and title bars. */
export const Surfaces = () => (
  <CurrentUserContext value={user}>
    <SnackbarProvider offset={{ top: '58px', right: '24px' }} gap={8}>
      <DialogRoutes path="">
        <section aria-label="Surfaces" className={styles.surfaces}>
          <TitleBars />
          <div className={styles.columns}>
            <div>
              <Dialogs />
              <Snackbars />
              <Banners />
              <Hints />
            </div>
            <div>
              <Texts />
              <SlideOvers />
              <Section title="Empty state">
                <Frame>
                  <EmptyState
                    image={<ThreadEmptyIllustration />}
                    text="Connect contacts to use them with Parlona."
                    action={{ text: 'Connect contacts', onClick: () => {} }}
                  />
                </Frame>
              </Section>
              <Section title="Error page">
                <Frame>
                  <ErrorFallbackPage error={new Error('The thread has no end')} />
                </Frame>
              </Section>
            </div>
          </div>
        </section>
      </DialogRoutes>
    </SnackbarProvider>
  </CurrentUserContext>
);

const Frame = ({ children }: { children: ReactNode }) => <div className={styles.frame}>{children}</div>;

/**
 * Of these bars, the first alone gets sidebar options and a search handler. Its collapsed state
 * lives here, so the bar can toggle it and be rendered again with the new value; it starts
 * collapsed.
 */
function TitleBars() {
  const dispatch = useAppDispatch();
  const [isCollapsed, setIsCollapsed] = useState(true);
  // A click on search opens the feedback dialog. The void operator discards what dispatch returns,
  // so the handler itself returns undefined.
  const openOmnibar = () => void dispatch(showDialog({ type: 'feedback' }));
  return (
    <Section title="Title bars">
      <TitleBar
        windowType="main"
        sidebarOptions={{ isCollapsed, setIsCollapsed }}
        onSearchClick={openOmnibar}
      />
      <TitleBar windowType="main" dialType="transfer" />
      <TitleBar windowType="login" />
      <TitleBar windowType="main" setup />
      <TitleBar windowType="other" />
    </Section>
  );
}

/**
 * The helpers below are curried: calling open or confirm with its settings does nothing yet but
 * returns the click handler that dispatches. That is why they can be called while rendering, as in
 * onClick={open('feedback')}, without a dialog opening at once.
 */
function Dialogs() {
  const dispatch = useAppDispatch();
  const open = (type: RoutedDialogType, params?: Record<string, string>) => () =>
    dispatch(showDialog({ type, params }));
  // The defaults come first and the given params are spread over them, so confirm({}) shows the
  // standard text with an action that does nothing. The deletion example replaces onAction and
  // adds a title and a checkbox, yet keeps the default text. A param passed explicitly as
  // undefined would also override its default.
  const confirm = (params: Partial<ConfirmDialogParams>) => () =>
    dispatch(
      showDialog({
        type: 'confirm',
        params: { text: 'The contact is irrevocably deleted.', onAction: () => {}, ...params },
      }),
    );
  // Returns the result of wait instead of dropping it, so the dialog receives something it can
  // wait for; the default action returns undefined and is over at once.
  const takeTwoSeconds = () => wait(2000);
  // Every value is a string, the duration included, because open accepts dialog params only as a
  // record of strings.
  const call = { callId: '1', callDuration: '65999', callEngine: 'zel', callDirection: 'INCOMING' };
  return (
    <Section title="Dialogs">
      <Line>
        <Button onClick={open('feedback')}>Feedback</Button>
        <Button onClick={open('call-rating', call)}>Call rating</Button>
        <Button onClick={confirm({})}>Confirm</Button>
        <Button
          onClick={confirm({
            title: 'Delete contact',
            critical: true,
            checkboxLabel: 'Don’t show again',
            onAction: takeTwoSeconds,
          })}
        >
          Confirm deletion
        </Button>
        <Button
          onClick={() => {
            // The extra parentheses run the returned handler right away, so feedback is dispatched
            // within the click.
            open('feedback')();
            // Here the handler is passed on uncalled, and the timer runs it 500 ms later, when the
            // feedback dialog has already been requested. Writing confirm(...)() instead would
            // dispatch at once and hand the timer the result of the dispatch rather than a
            // function.
            setTimeout(confirm({ text: 'Discard the report?' }), 500);
          }}
        >
          Confirm above feedback
        </Button>
      </Line>
    </Section>
  );
}

/**
 * Feeds both the snackbar buttons and the banners. Each tone may occur only once, since it serves
 * as the React key in both lists. Order matters too: the sticky snackbar takes its message from
 * index 1, the critical entry, and asserts that this entry exists.
 */
const notices: [NotificationTone, string][] = [
  [NotificationTone.SUCCESS, 'Contact successfully deleted.'],
  [NotificationTone.CRITICAL, 'No questions have been configured yet.'],
  [NotificationTone.WARNING, 'The connection is weak.'],
  [NotificationTone.INFO, 'Logged out of Messe 2026.'],
  [NotificationTone.BRAND, 'Discover the new inbox.'],
];

/**
 * Must be rendered below SnackbarProvider, which Surfaces sees to, as the hook gets its functions
 * from there. The tone buttons pass just message and tone; the sticky one adds an endless duration
 * and its own action.
 */
function Snackbars() {
  const { showSnackbar, closeSnackbar } = useSnackbar();
  // Gets the id of the snackbar it is drawn in, so the button closes that one and leaves others
  // open. The sticky snackbar needs such a way out, because its infinite duration never runs down.
  const renderActions = (id: string | number) => (
    <Button buttonSize={ButtonSize.SMALL} onClick={() => closeSnackbar(id)}>
      Configure questions
    </Button>
  );
  return (
    <Section title="Snackbars">
      <Line>
        {notices.map(([tone, message]) => (
          <Button key={tone} onClick={() => showSnackbar(message, tone)}>
            {tone}
          </Button>
        ))}
        <Button
          onClick={() =>
            showSnackbar(notices[1]![1], NotificationTone.CRITICAL, {
              duration: Number.POSITIVE_INFINITY,
              renderActions,
            })
          }
        >
          Sticky
        </Button>
      </Line>
    </Section>
  );
}

/**
 * Of the mapped notices, only the brand one gets a close handler, which puts banners with and
 * without one side by side. That handler is empty, so the specimen stays in place after a click.
 * The last banner shows the overlay form with a title and an action.
 */
const Banners = () => (
  <Section title="Banners">
    {notices.map(([tone, message]) => (
      <InlineBanner
        key={tone}
        tone={tone}
        message={message}
        handleClose={tone === NotificationTone.BRAND ? () => {} : undefined}
      />
    ))}
    <InlineBanner
      tone={NotificationTone.WARNING}
      overlay
      title="Permission required"
      message="You have not given permission to use your microphone and audio devices."
      actions={<Button buttonSize={ButtonSize.SMALL}>Grant approval</Button>}
    />
  </Section>
);

const Hints = () => (
  <Section title="Feature hint">
    <div className={styles.hint}>
      <FeatureHint
        id="gallery"
        isFloating={false}
        headline="Your channels have moved"
        description="Each channel now has its own settings."
        link={{ text: 'Discover more', onClick: () => {} }}
      />
    </div>
  </Section>
);

/**
 * Each entry pairs a key code, which names a physical position, with the text to print for it. The
 * two can differ by layout: KeyY types a Z on a German keyboard.
 */
const keys = [
  { code: 'ControlLeft', key: 'Ctrl' },
  { code: 'KeyY', key: 'Y' },
];

/**
 * Only the first text area shows the typed text. The other two have constant values, which keeps
 * the error and the disabled specimen in their state, while their change handlers still write to
 * the shared text.
 */
function Texts() {
  const [text, setText] = useState('');
  const [presses, setPresses] = useState(0);
  // The handler adds to the count of the render it was created in, so counting relies on the hook
  // calling the handler of the latest render. One kept from the first render would set 1 on each
  // press.
  useShortcut('general.settings', () => setPresses(presses + 1));
  return (
    <>
      <Section title="Text areas">
        <Half>
          <TextArea label="Note" required placeholder="What was it about?" value={text} onChange={setText} />
          <TextArea
            label="Note"
            errorMessage="Please enter at least 10 characters"
            value="Hi"
            onChange={setText}
          />
          <TextArea label="Note" disabled value="Two fabric samples in moss green" onChange={setText} />
        </Half>
      </Section>
      <Section title="Shortcuts">
        <Line>
          <ShortcutHint name="Search" combination={keys} />
          <ShortcutHint name="Search" combination={keys} variant="secondary" interactive={false} />
          <Button disabled>
            <ShortcutHint name="Search" combination={keys} disabled />
          </Button>
          <span>Settings shortcut pressed: {presses}</span>
        </Line>
      </Section>
    </>
  );
}

/**
 * Starts open so that the panel can be seen without a click. The layout stays in the tree and is
 * told to hide, rather than being removed, and both the back and the close button of its header
 * lead to the same close function.
 */
function SlideOvers() {
  const [isOpen, setIsOpen] = useState(true);
  const close = () => setIsOpen(false);
  return (
    <Section title="Slide-over">
      <Frame>
        <Button className={styles.opener} onClick={() => setIsOpen(true)}>
          Open
        </Button>
        <SlideOverLayout hide={!isOpen}>
          <DetailPageLayout
            header={<SlideOverHeader headline="Call details" onBackClick={close} onClose={close} />}
            footer={<Button>Save & close</Button>}
          >
            <div className={styles.details}>
              <SlideOverSection
                headline="Association"
                action={<Button buttonSize={ButtonSize.MICRO}>Add</Button>}
              >
                Marlene Voss
              </SlideOverSection>
              <SlideOverSection headline="Note">
                Two fabric samples in moss green, 60 × 60 cm.
              </SlideOverSection>
            </div>
          </DetailPageLayout>
        </SlideOverLayout>
      </Frame>
    </Section>
  );
}
