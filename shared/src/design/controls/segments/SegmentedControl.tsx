import type { CSSProperties, ReactNode } from 'react';
import { ControlGroup } from '../group';
import { classes } from '../style';
import styles from './segments.module.css';

export interface Segment<Value extends string | number> {
  value: Value;
  label: ReactNode;
  count?: number | undefined;
  /** Read aloud in place of label and count. */
  accessibilityLabel?: string;
  disabled?: boolean;
  testID?: string;
}

interface SegmentedControlProps<Value extends string | number> {
  /** What is chosen, for screen readers. */
  label: string;
  segments: readonly Segment<Value>[];
  value: Value;
  onChange: (value: Value) => unknown;
  /** 30 high, for cards and toolbars; without it 36. */
  size?: 'small' | 'medium';
  /** Takes the whole width. */
  fills?: boolean;
  className?: string | undefined;
}

/** One of a few ways to see or do the same thing. The parts of a list are `FilterTabs`. */
export function SegmentedControl<Value extends string | number>(props: SegmentedControlProps<Value>) {
  const { label, segments, value, onChange, size = 'medium', fills = false, className } = props;
  const at = segments.findIndex((segment) => segment.value === value);
  const place: CSSProperties & Record<`--${string}`, number> = { '--count': segments.length, '--at': at };
  return (
    <ControlGroup
      role="radiogroup"
      label={label}
      className={classes(styles.track, styles[size], fills && styles.fills, className)}
      style={place}
    >
      {at < 0 ? null : <i className={styles.marker} />}
      {segments.map((segment) => (
        <button
          key={segment.value}
          type="button"
          role="radio"
          className={styles.segment}
          aria-label={segment.accessibilityLabel}
          data-testid={segment.testID}
          aria-checked={segment.value === value}
          disabled={segment.disabled}
          onClick={() => segment.value === value || onChange(segment.value)}
        >
          {segment.label}
          {segment.count === undefined ? null : <span className={styles.count}>{segment.count}</span>}
        </button>
      ))}
    </ControlGroup>
  );
}
