import styles from './skeleton.module.css';

interface KbSkeletonProps {
  variant?: 'eyebrow' | 'title' | 'line' | 'lineShort' | 'block' | 'pill';
  width?: number | string;
  height?: number;
  radius?: number;
}
/** Stands where a piece of text will be. */
export const KbSkeleton = ({ variant = 'line', width, height, radius }: KbSkeletonProps) => (
  <i className={styles['piece']} data-variant={variant} style={{ width, height, borderRadius: radius }} />
);

/** A text that is on its way; screen readers are told by whoever shows it. */
export const KbSkeletonStack = ({ rows = 4 }: { rows?: number }) => (
  <div className={styles['stack']} aria-hidden>
    <KbSkeleton variant="eyebrow" />
    <KbSkeleton variant="title" />
    {Array.from({ length: rows }, (_, row) => (
      <KbSkeleton key={row} variant={row % 3 === 2 ? 'lineShort' : 'line'} />
    ))}
  </div>
);
