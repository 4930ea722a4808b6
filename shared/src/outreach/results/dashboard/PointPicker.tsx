import type { KeyboardEvent, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './charts.module.css';

interface PointPickerProps {
  label: string;
  count: number;
  chosen: number | null;
  onChoose: (index: number | null) => void;
  /** The value of a point as text, for screen readers. */
  getValueText: (index: number) => string;
  className: string | undefined;
  /** Content of a point's area. */
  children?: (index: number) => ReactNode;
}

/** Selects a point of a chart by pointer, touch or arrow keys. */
export function PointPicker(props: PointPickerProps) {
  const { label, count, chosen, onChoose, getValueText, className, children } = props;
  const currentIndex = chosen ?? count - 1;
  const handleKey = (event: KeyboardEvent) => {
    const next = { ArrowLeft: currentIndex - 1, ArrowRight: currentIndex + 1, Home: 0, End: count - 1 }[
      event.key
    ];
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
      aria-valuenow={currentIndex + 1}
      aria-valuetext={getValueText(currentIndex)}
      className={classes(styles.points, className)}
      onKeyDown={handleKey}
      onFocus={({ currentTarget }) => {
        if (currentTarget.matches(':focus-visible')) onChoose(currentIndex);
      }}
      onBlur={() => onChoose(null)}
    >
      {Array.from({ length: count }, (_, index) => (
        // The surrounding slider handles the keyboard.
        // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions
        <div
          key={index}
          data-chosen={index === chosen || undefined}
          onPointerEnter={({ pointerType }) => {
            if (pointerType !== 'touch') onChoose(index);
          }}
          onPointerLeave={({ pointerType }) => {
            if (pointerType !== 'touch' && chosen === index) onChoose(null);
          }}
          onClick={() => onChoose(chosen === index ? null : index)}
        >
          {children?.(index)}
        </div>
      ))}
    </div>
  );
}
