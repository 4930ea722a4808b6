import styles from './skeleton.module.css';

interface KbSkeletonProps {
  variant?: 'eyebrow' | 'title' | 'line' | 'lineShort' | 'block' | 'pill';
  width?: number | string;
  height?: number;
  radius?: number;
}
/** Placeholder for a piece of text. */
export const KbSkeleton = ({ variant = 'line', width, height, radius }: KbSkeletonProps) => (
  <i className={styles['piece']} data-variant={variant} style={{ width, height, borderRadius: radius }} />
);

/** Placeholder for a loading text. The parent announces the loading to screen readers. */
export const KbSkeletonStack = ({ rows = 4 }: { rows?: number }) => (
  <div className={styles['stack']} aria-hidden>
    <KbSkeleton variant="eyebrow" />
    <KbSkeleton variant="title" />
    {Array.from({ length: rows }, (_, row) => (
      <KbSkeleton key={row} variant={row % 3 === 2 ? 'lineShort' : 'line'} />
    ))}
  </div>
);
