import { useEffect, useId, useRef, type KeyboardEvent } from 'react';
import { GeneralPressable } from '../pressable';
import { flattenStyle, type StyleProp } from '../style';
import { moveTimeOption, readTypedNumber } from './time-keys';
import { clampTimePart, formatTimePart } from './time-value';
import styles from './time.module.css';

interface TimePickerColumnProps {
  options: readonly number[];
  selected: number;
  onSelect: (option: number) => void;
  /** Whether the surrounding popover is open. */
  visible: boolean;
  textStyle?: StyleProp;
  activeTextStyle?: StyleProp;
  activeBackground?: string;
  accessibilityLabel?: string;
  /** Takes the focus each time it becomes visible. */
  takesFocus?: boolean;
}

const ITEM_HEIGHT = 40;

/** A column of numbers, selected by scrolling, pressing, arrow keys or typing. */
export function TimePickerColumn({
  options,
  selected,
  onSelect,
  visible,
  textStyle,
  activeTextStyle,
  activeBackground,
  accessibilityLabel,
  takesFocus = false,
}: TimePickerColumnProps) {
  const id = useId();
  const column = useRef<HTMLDivElement>(null);
  const typed = useRef({ text: '', time: 0 });
  /** Distinguishes scrolling by the user, which selects a number, from scrolling by code. */
  const scrolledByUser = useRef(false);
  const index = options.indexOf(selected);

  useEffect(() => {
    if (!visible || !column.current) return;
    column.current.scrollTop = Math.max(0, index) * ITEM_HEIGHT;
    if (takesFocus) column.current.focus({ preventScroll: true });
    // Only on opening; later selections keep the scroll position of the user.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [visible]);

  const choose = (option: number) => {
    const box = column.current;
    // Wheel events at the end of the column do not scroll and thus cause no `scrollend`, which would reset this.
    scrolledByUser.current = false;
    if (box) {
      const top = options.indexOf(option) * ITEM_HEIGHT;
      const lowest = top - box.clientHeight + ITEM_HEIGHT;
      box.scrollTop = Math.min(Math.max(box.scrollTop, lowest), top);
    }
    onSelect(option);
  };
  const keyDown = (event: KeyboardEvent) => {
    const next = /^\d$/.test(event.key)
      ? readTypedNumber(typed.current, event.key, event.timeStamp, options)
      : moveTimeOption(event.key, Math.max(0, index), options);
    if (next === null) return;
    event.preventDefault();
    event.stopPropagation();
    if (next !== selected) choose(next);
  };
  const selectTopRow = () => {
    if (!scrolledByUser.current || !column.current) return;
    scrolledByUser.current = false;
    const row = clampTimePart(Math.round(column.current.scrollTop / ITEM_HEIGHT), 0, options.length - 1);
    const option = options[row];
    if (option !== undefined && option !== selected) onSelect(option);
  };
  const markScroll = () => {
    scrolledByUser.current = true;
  };
  return (
    <div
      ref={column}
      role="listbox"
      tabIndex={0}
      aria-label={accessibilityLabel}
      aria-activedescendant={index >= 0 ? `${id}-${selected}` : undefined}
      data-sw-ring="none"
      className={styles['column']}
      onKeyDown={keyDown}
      onWheel={markScroll}
      onTouchMove={markScroll}
      onScrollEnd={selectTopRow}
    >
      {options.map((option) => {
        const active = option === selected;
        return (
          <GeneralPressable
            key={option}
            nativeID={`${id}-${option}`}
            accessibilityRole="option"
            focusable={false}
            className={styles['option']}
            style={active && { background: activeBackground }}
            webDomProps={{ 'aria-selected': active, onMouseDown: (event) => event.preventDefault() }}
            onPress={() => {
              // If the column is still scrolling, its end must not replace the pressed row by the top row.
              scrolledByUser.current = false;
              onSelect(option);
            }}
          >
            <span style={flattenStyle([textStyle, active && activeTextStyle])}>{formatTimePart(option)}</span>
          </GeneralPressable>
        );
      })}
    </div>
  );
}
