import { useEffect, useId, useRef, type KeyboardEvent } from 'react';
import { GeneralPressable } from '../pressable';
import { flattenStyle, type StyleProp } from '../style';
import { moveTimeOption, readTypedNumber } from './time-keys';
import { clampTimePart, formatTimePart } from './time-value';
import styles from './time.module.css';

export interface TimePickerColumnProps {
  options: readonly number[];
  selected: number;
  onSelect: (option: number) => void;
  /** Whether the pop-over that holds the column is open. */
  visible: boolean;
  textStyle?: StyleProp;
  activeTextStyle?: StyleProp;
  activeBackground?: string;
  accessibilityLabel?: string;
  /** Takes the focus each time it becomes visible. */
  takesFocus?: boolean;
}

const ITEM_HEIGHT = 40;

/** Numbers to scroll, press, step through with the arrows or type; the choice is reported at once. */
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
  const typed = useRef({ text: '', at: 0 });
  /** Only the user's own scrolling chooses; the jumps below do not. */
  const scrolledByUser = useRef(false);
  const index = options.indexOf(selected);

  useEffect(() => {
    if (!visible || !column.current) return;
    column.current.scrollTop = Math.max(0, index) * ITEM_HEIGHT;
    if (takesFocus) column.current.focus({ preventScroll: true });
    // Once for each opening; later choices leave the column where the user has scrolled it.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [visible]);

  const choose = (option: number) => {
    const box = column.current;
    // A turn of the wheel at the column's end moves nothing, and so never comes to rest.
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
  const rest = () => {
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
      onScrollEnd={rest}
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
              // A column that is still coming to rest must not put its top row in place of the pressed one.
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
