/*
 * Draws one month as six rows of seven days and handles picking and arrow keys. The parent owns
 * the month and the range; the grid itself keeps only the cursor, the day last picked or reached
 * by key. The cursor decides which cell is the tab stop, and keys that lead to another month
 * report it through onMonth. Days are texts like '2026-03-09', whose alphabetical order is also
 * their order in time.
 */
import { useRef, useState, type KeyboardEvent } from 'react';
import { GeneralPressable } from '../pressable';
import { classes } from '../style';
import { addDays, buildCalendarDays, getMonthKey, getToday, WEEKDAYS } from './calendar-date';
import { moveDay } from './calendar-keys';
import styles from './calendar.module.css';
import { isDateInRange, type DateRange } from './date-range';

interface CalendarGridProps {
  /**
   * In the form '2026-03', so that a day belongs to the month if it starts with this text.
   */
  month: string;
  range: DateRange;
  min: string | undefined;
  max: string | undefined;
  onMonth: (month: string) => void;
  onPick: (day: string) => void;
}

/** The days of a month. Only one day is a tab stop; arrow keys move between days and across months. */
export function CalendarGrid({ month, range, min, max, onMonth, onPick }: CalendarGridProps) {
  const grid = useRef<HTMLDivElement>(null);
  const [cursor, setCursor] = useState('');
  const today = getToday();
  const days = buildCalendarDays(month);
  // Both limits are inclusive, and a missing or empty one does not restrict.
  const isDisabled = (day: string) => Boolean((min && day < min) || (max && day > max));
  // In order of preference. With month 2026-03, an empty cursor and a range from 2026-02-26 to
  // 2026-03-10, the stop is 2026-03-10.
  const candidates = [cursor, range.end, range.start, today, `${month}-01`];
  // If no candidate fits, the first enabled day of the month is taken; a month without enabled
  // days has no tab stop.
  const stop =
    candidates.find((day) => day.startsWith(month) && !isDisabled(day)) ??
    days.find((day) => day.startsWith(month) && !isDisabled(day));

  const keyDown = (event: KeyboardEvent) => {
    // The day comes from the focused cell, not from the cursor, so the keys also work from a cell
    // that was focused in another way.
    const from = document.activeElement?.getAttribute('data-day');
    const to = from ? moveDay(event.key, from) : null;
    // Other keys keep their normal effect in the browser.
    if (!to) return;
    event.preventDefault();
    // A disabled target leaves the focus where it is; the key is already consumed, so the page
    // does not scroll either.
    if (isDisabled(to)) return;
    setCursor(to);
    onMonth(getMonthKey(to));
    // The cell may only exist once the other month is drawn.
    requestAnimationFrame(() => grid.current?.querySelector<HTMLElement>(`[data-day="${to}"]`)?.focus());
  };
  const cell = (day: string) => {
    const disabled = isDisabled(day);
    // Days of the neighbouring months are muted but can still be picked.
    const outside = !day.startsWith(month);
    const selected = day === range.start || day === range.end;
    return (
      <div
        key={day}
        role="gridcell"
        aria-selected={selected}
        className={classes(
          styles['cell'],
          isDateInRange(day, range) && styles['between'],
          day === range.start && styles['first'],
          day === range.end && styles['last'],
        )}
      >
        <GeneralPressable
          accessibilityLabel={day}
          disabled={disabled}
          disabledOpecity={0.35}
          focusable={day === stop}
          onPress={() => {
            setCursor(day);
            onPick(day);
          }}
          className={classes(
            styles['day'],
            (outside || disabled) && styles['muted'],
            selected && styles['selected'],
            day === today && styles['today'],
          )}
          webDomProps={{ 'data-day': day, 'aria-current': day === today ? 'date' : undefined }}
        >
          {Number(day.slice(-2))}
        </GeneralPressable>
      </div>
    );
  };
  return (
    <div
      ref={grid}
      role="grid"
      tabIndex={-1}
      aria-label="选择日期范围"
      className={styles['grid']}
      onKeyDown={keyDown}
    >
      <div role="row" className={styles['week']}>
        {WEEKDAYS.map((weekday) => (
          <span key={weekday} role="columnheader" className={styles['weekday']}>
            {weekday}
          </span>
        ))}
      </div>
      {[0, 7, 14, 21, 28, 35].map((first) => (
        <div key={addDays(days[0] ?? '', first)} role="row" className={styles['week']}>
          {days.slice(first, first + 7).map(cell)}
        </div>
      ))}
    </div>
  );
}
