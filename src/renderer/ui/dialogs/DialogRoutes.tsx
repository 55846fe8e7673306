import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { NavigationType, Route, Routes, useLocation, useNavigate, useNavigationType } from 'react-router';
import {
  dialogEvents,
  hideDialogComplete,
  ROUTED_DIALOG_TYPES,
  type RoutedDialogRequest,
  type RoutedDialogType,
  recordOpenDialog,
  useAppDispatch,
  useDialogState,
} from '@/renderer/store';
import { ErrorBoundary } from '../errors/ErrorBoundary';
import { useEmitterEvent } from '../hooks/useEmitterEvent';
import { AddToContactDialogRoute } from './AddToContactDialogRoute';
import { ConfirmDialogLayer } from './ConfirmDialogLayer';
import {
  buildDialogRequestPath,
  getDialogPathPart,
  getDialogPathType,
  removeDialogPathPart,
} from './dialogPaths';
import { type DialogViewProps, dialogViews } from './dialogViews';

type DialogRoutesProps = {
  /** The path that the router is mounted at, for example `/main`. */
  path: string;
  /** The dialogs that can show now, all unless given. Another one waits until it is among them. */
  types?: readonly RoutedDialogType[];
  /** The page's own routes. They match as if no dialog were open. */
  children: ReactNode;
};

/** Turns dialog requests into navigation, and dialog paths into dialogs above the page. */
export function DialogRoutes({ path, types = ROUTED_DIALOG_TYPES, children }: DialogRoutesProps) {
  const location = useLocation();
  const basePath = removeDialogPathPart(location.pathname);
  const dispatch = useAppDispatch();
  const isLeftBehind = useIsLeftBehind();
  useWayBack(basePath, isLeftBehind);
  useDialogNavigation(basePath, isLeftBehind ? undefined : getDialogPathType(location.pathname));
  const pageLocation = {
    ...location,
    pathname: basePath,
    state: { ...location.state, pathWithDialog: location.pathname },
  };
  // Ids in the page's path may hold characters that a route pattern reads as its own.
  const pagePattern = basePath.replace(path, '').replace(/[^/]+/g, (_segment, index) => `:page${index}`);

  return (
    <>
      <Routes location={pageLocation}>
        <Route path="*" element={children} />
      </Routes>
      <Routes location={isLeftBehind ? pageLocation : location}>
        {types.map((type) => (
          <Route
            key={type}
            path={`${pagePattern}/dialogs/${type}/*`}
            element={
              <RoutedDialog key={type} type={type} closeDialog={() => dispatch(hideDialogComplete(type))} />
            }
          />
        ))}
        <Route path="*" element={null} />
      </Routes>
      <ConfirmDialogLayer />
    </>
  );
}

/** Whether Back or Forward have led from the page to a dialog that was left, perhaps with several steps of its own. */
function useIsLeftBehind(): boolean {
  const { key, pathname } = useLocation();
  const isStepInHistory = useNavigationType() === NavigationType.Pop && key !== 'default';
  const isDialog = getDialogPathPart(pathname) !== null;
  const [last, setLast] = useState({ key, isDialog, isLeftBehind: false });
  if (key === last.key) return last.isLeftBehind;
  const isLeftBehind = isStepInHistory && isDialog && (!last.isDialog || last.isLeftBehind);
  setLast({ key, isDialog, isLeftBehind });
  return isLeftBehind;
}

/**
 * A closed dialog leaves the page in the history a second time, above its own steps. Back goes on past all of them: it would
 * look as if it did nothing.
 */
function useWayBack(basePath: string, isLeftBehind: boolean): void {
  const { key, state } = useLocation();
  const navigate = useNavigate();
  const isStepInHistory = useNavigationType() === NavigationType.Pop;
  const last = useRef<{ basePath: string; pageBelow?: string }>({ basePath });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each navigation
  useEffect(() => {
    const pageBelow = last.current.basePath === basePath ? last.current.pageBelow : undefined;
    const isPast = isStepInHistory && !!pageBelow && (isLeftBehind || key === pageBelow);
    last.current = { basePath, pageBelow: isPast && isLeftBehind ? pageBelow : state?.pageBelow };
    if (isPast) navigate(-1);
    else if (isLeftBehind) navigate(basePath, { replace: true });
  }, [key]);
}

function RoutedDialog({ type, closeDialog }: DialogViewProps & { type: RoutedDialogType }) {
  const View = type === 'add-to-contact' ? AddToContactDialogRoute : (dialogViews.get(type) ?? MissingDialog);
  const isShown = useRef(false);
  useLayoutEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  // A view may still wait for some answer when another dialog has taken its place.
  const closeOwnDialog = () => {
    if (isShown.current) closeDialog();
  };
  // Each dialog has its own boundary, which leaves with the crashed dialog and can't block the next.
  return (
    <ErrorBoundary fallback={null} onError={closeDialog}>
      <View closeDialog={closeOwnDialog} />
    </ErrorBoundary>
  );
}

/** A dialog that nobody can see mustn't count as open, as others wait for its end. */
function MissingDialog({ closeDialog }: DialogViewProps) {
  const leave = useEffectEvent(closeDialog);
  useEffect(() => leave(), []);
  return null;
}

/**
 * Follows the store's dialog events with navigation. They come from inside a dispatch, where the guarded
 * navigation can't read the store; and it has nothing to guard, because the page stays the same.
 */
function useDialogNavigation(basePath: string, shownType: string | undefined) {
  const navigate = useNavigate();
  const dispatch = useAppDispatch();
  const { currentDialog } = useDialogState();
  const shownRequest = useRef<RoutedDialogRequest>(null);
  const { key } = useLocation();
  const pageBelow = useRef<string>(undefined);

  useEmitterEvent(dialogEvents, 'onOpen', (request) => {
    // The first entry has the same key as any that a link of the browser's has made.
    if (!shownType) pageBelow.current = key === 'default' ? undefined : key;
    navigate(buildDialogRequestPath(basePath, request));
  });
  useEmitterEvent(dialogEvents, 'onClose', () => {
    const isOtherShown = currentDialog !== null && currentDialog.type !== shownType;
    if (!shownType || isOtherShown) return;
    navigate(basePath, { replace: true, state: { pageBelow: pageBelow.current } });
    pageBelow.current = undefined;
  });

  // The browser's back button and links leave a dialog, perhaps for another one, without asking the store.
  useEffect(() => {
    const isShown = currentDialog?.type === shownType;
    const wasLeft = !isShown && currentDialog !== null && currentDialog === shownRequest.current;
    shownRequest.current = isShown ? currentDialog : null;
    if (wasLeft) dispatch(hideDialogComplete(currentDialog.type));
  }, [shownType, currentDialog, dispatch]);

  // A link, a reload or the back button opens a dialog without a request. What waits for its end has to know of it,
  // and before the dialog's own effects, which may close it at once.
  useLayoutEffect(() => {
    const type = ROUTED_DIALOG_TYPES.find((known) => known === shownType);
    if (type) dispatch(recordOpenDialog(type));
  }, [shownType, dispatch]);
}
