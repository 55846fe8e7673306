import { ErrorBoundary } from './errors/ErrorBoundary';
import { LazyViews } from './lazyViews';

export type EmbeddedViewProps = {
  /** What the AI noted as small talk in calls with these numbers; nothing when there is none. */
  contactSmallTalk: {
    /** In E.164. */
    numbers: readonly string[];
    contactId?: string;
  };
};

export const embeddedViews = new LazyViews<EmbeddedViewProps>();

/** Shows a view of a later area inside a screen of an earlier one. */
export function EmbeddedView<Name extends keyof EmbeddedViewProps>({
  name,
  props,
}: {
  name: Name;
  props: EmbeddedViewProps[Name];
}) {
  const View = embeddedViews.get(name);
  return View ? (
    <ErrorBoundary fallback={null}>
      <View {...props} />
    </ErrorBoundary>
  ) : null;
}
