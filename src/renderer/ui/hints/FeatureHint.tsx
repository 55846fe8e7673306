import type { Placement } from '@floating-ui/react';
import clsx from 'clsx';
import { type ReactNode, type RefObject, useState } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { CloseButton } from '../controls/button/CloseButton';
import { type Theme, useTheme } from '../controls/theme/ThemeContext';
import { useTimeout } from '../hooks/useTimeout';
import styles from './FeatureHint.module.css';
import { FloatingHint } from './FloatingHint';
import { useFeatureHint } from './useFeatureHint';

const FADE_OUT_MS = 120;

type FeatureHintProps = {
  /** The hint never comes back once a hint with this id was dismissed. */
  id: string;
  headline: string;
  description: string;
  /** What a floating hint points at. */
  referenceElement?: RefObject<HTMLElement | null>;
  link?: { text: string; onClick: () => void };
  placement?: Placement;
  /** An inline hint stands in the page and is seen at once. */
  isFloating?: boolean;
  image?: string;
  zIndex?: number;
  /** The id of a hint that would lie on this one: this waits until that is dismissed. */
  after?: string;
};

/** Explains a new feature once. */
export function FeatureHint({
  id,
  referenceElement,
  placement = 'right',
  isFloating = true,
  zIndex,
  after,
  ...content
}: FeatureHintProps) {
  const { isVisible: isWanted, dismiss } = useFeatureHint(id);
  const { isVisible: isOtherVisible } = useFeatureHint(after ?? id);
  const isVisible = isWanted && !(after && isOtherVisible);
  // The opposite theme sets the hint off from the page.
  const theme = useTheme() === 'light' ? 'dark' : 'light';

  const hint = <HintContent {...content} dismiss={dismiss} />;
  if (!isFloating) {
    return (
      <InlineHint key={id} isVisible={isVisible} theme={theme}>
        {hint}
      </InlineHint>
    );
  }
  return (
    isVisible && (
      <FloatingHint
        key={id}
        referenceElement={referenceElement}
        placement={placement}
        zIndex={zIndex}
        theme={theme}
      >
        {hint}
      </FloatingHint>
    )
  );
}

type InlineHintProps = {
  isVisible: boolean;
  theme: Theme;
  children: ReactNode;
};

function InlineHint({ isVisible, theme, children }: InlineHintProps) {
  const [isGone, setIsGone] = useState(!isVisible);
  useTimeout(() => setIsGone(true), isVisible ? undefined : FADE_OUT_MS);
  return (
    !isGone && (
      <div data-theme={theme} className={clsx(styles.hint, !isVisible && styles.leaving)}>
        {children}
      </div>
    )
  );
}

type HintContentProps = Pick<FeatureHintProps, 'headline' | 'description' | 'link' | 'image'> & {
  dismiss: () => void;
};

function HintContent({ headline, description, link, image, dismiss }: HintContentProps) {
  return (
    <>
      <span className={styles.close}>
        <CloseButton onClick={dismiss} />
      </span>
      <h3 className={styles.headline}>{headline}</h3>
      {image && <img src={image} alt={headline} className={styles.image} />}
      <p>{description}</p>
      {link && (
        // biome-ignore lint/a11y/useSemanticElements: it leads away, but has no address of its own.
        <button
          type="button"
          role="link"
          aria-label={link.text}
          className={styles.link}
          onClick={() => {
            link.onClick();
            dismiss();
          }}
        >
          {link.text}
          <Icons.ExternalLink size={16} />
        </button>
      )}
    </>
  );
}
