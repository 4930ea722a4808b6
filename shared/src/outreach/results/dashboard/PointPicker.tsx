import type { KeyboardEvent, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './charts.module.css';

interface PointPickerProps {
  label: string;
  count: number;
  chosen: number | null;
  onChoose: (at: number | null) => void;
  /** What a point says, for those who do not see it. */
  textOf: (at: number) => string;
  className?: string | undefined;
  /** What stands in a point's zone. */
  children?: (at: number) => ReactNode;
}

/** The points of a chart, side by side: the pointer, a finger or the arrow keys ask one of them what it says. */
export function PointPicker(props: PointPickerProps) {
  const { label, count, chosen, onChoose, textOf, className, children } = props;
  const at = chosen ?? count - 1;
  const turn = (event: KeyboardEvent) => {
    const next = { ArrowLeft: at - 1, ArrowRight: at + 1, Home: 0, End: count - 1 }[event.key];
    if (next === undefined) return;
    event.preventDefault();
    onChoose(Math.min(count - 1, Math.max(0, next)));
  };
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={1}
      aria-valuemax={count}
      aria-valuenow={at + 1}
      aria-valuetext={textOf(at)}
      className={classes(styles.points, className)}
      onKeyDown={turn}
      onFocus={({ currentTarget }) => {
        if (currentTarget.matches(':focus-visible')) onChoose(at);
      }}
      onBlur={() => onChoose(null)}
    >
      {Array.from({ length: count }, (_, place) => (
        // The slider around them has the keys.
        // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions
        <div
          key={place}
          data-chosen={place === chosen || undefined}
          onPointerEnter={({ pointerType }) => {
            if (pointerType !== 'touch') onChoose(place);
          }}
          onPointerLeave={({ pointerType }) => {
            if (pointerType !== 'touch' && chosen === place) onChoose(null);
          }}
          onClick={() => onChoose(chosen === place ? null : place)}
        >
          {children?.(place)}
        </div>
      ))}
    </div>
  );
}
