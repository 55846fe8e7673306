/*
 * Draws one grey-box placeholder, hidden from assistive technology, whose size comes from its
 * props or else fills its parent.
 */
import clsx from 'clsx';
import styles from './Skeleton.module.css';

type SkeletonProps = {
  type: 'text' | 'block' | 'avatar' | 'icon' | 'tag';
  width?: number;
  height?: number;
  className?: string;
};

export function Skeleton({ type, width, height, className }: SkeletonProps) {
  const isSquare = type === 'avatar' || type === 'icon';
  // An avatar or icon with just a height becomes square: height 32 gives 32 by 32. A block of
  // height 12 gets the full width.
  return (
    <span
      aria-hidden="true"
      className={clsx(styles.skeleton, type === 'avatar' && styles.round, className)}
      style={{ width: width ?? (isSquare && height ? height : '100%'), height: height ?? '100%' }}
    />
  );
}
