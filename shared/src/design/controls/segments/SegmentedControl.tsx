/*
 * Renders a radio group of buttons for which the caller holds the selected value. The position of
 * that value and the number of segments go to the style sheet as custom properties, which
 * accompany a separate marker element. A press only reports the new value; the control changes
 * once the caller passes it back.
 */
import type { CSSProperties, ReactNode } from 'react';
import { ControlGroup } from '../group';
import { classes } from '../style';
import styles from './segments.module.css';

export interface Segment<Value extends string | number> {
  /**
   * Must be unique within the control, as it is also the React key.
   */
  value: Value;
  label: ReactNode;
  /**
   * Zero is shown; undefined leaves the count out.
   */
  count?: number | undefined;
  /** The accessible name, instead of label and count. */
  accessibilityLabel?: string;
  disabled?: boolean;
  testID?: string;
}

interface SegmentedControlProps<Value extends string | number> {
  /** The accessible name. */
  label: string;
  segments: readonly Segment<Value>[];
  value: Value;
  /**
   * Not called when the selected segment is pressed again.
   */
  onChange: (value: Value) => unknown;
  /** `small` is 30 px high, for cards and toolbars; `medium` 36 px. */
  size?: 'small' | 'medium';
  /** Fills the available width. */
  fills?: boolean;
  className?: string | undefined;
}

/** Switches between a few views or modes. Use `FilterTabs` to filter a list. */
export function SegmentedControl<Value extends string | number>(props: SegmentedControlProps<Value>) {
  const { label, segments, value, onChange, size = 'medium', fills = false, className } = props;
  // -1 if no segment has the value; then there is no marker and no button is checked.
  const index = segments.findIndex((segment) => segment.value === value);
  // With four segments and the third selected, `--count` is 4 and `--at` is 2.
  const trackStyle: CSSProperties & Record<`--${string}`, number> = {
    '--count': segments.length,
    '--at': index,
  };
  return (
    <ControlGroup
      role="radiogroup"
      label={label}
      className={classes(styles.track, styles[size], fills && styles.fills, className)}
      style={trackStyle}
    >
      {index < 0 ? null : <i className={styles.marker} />}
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
