/*
 * Combines a month header, the day grid and an optional footer into a range picker. The parent
 * owns the range, while the shown month is local state that the arrows, the grid's keys and a
 * picked day all change. A picked day goes through resolveDateSelection, and the resulting range
 * is reported at once through onChange. Confirming therefore passes no range: the parent already
 * has it.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '../pressable';
import { NextStepButton } from '../step-button';
import { classes } from '../style';
import { addMonths, formatMonthLabel, getMonthKey } from './calendar-date';
import styles from './calendar.module.css';
import { CalendarGrid } from './CalendarGrid';
import {
  formatRangeSummary,
  getInitialMonth,
  isValidDateRange,
  resolveDateSelection,
  type DateRange,
} from './date-range';

export interface GeneralDateRangeCalendarProps extends DateRange {
  /** Called with every change, including ranges without an end. */
  onChange: (range: DateRange) => void;
  min?: string | undefined;
  max?: string | undefined;
  /** A month, or any date in it. */
  initialMonth?: string | undefined;
  showFooter?: boolean;
  /**
   * Each of these two buttons is shown only if its handler is given, and both need the footer.
   */
  onCancel?: (() => void) | undefined;
  onConfirm?: (() => void) | undefined;
  /** "panel" is a card of its own, "inline" fills its container. */
  variant?: 'panel' | 'inline';
}

/** A calendar for picking a date range; a controlled component. */
export function GeneralDateRangeCalendar({
  start,
  end,
  onChange,
  min,
  max,
  initialMonth,
  showFooter = true,
  onCancel,
  onConfirm,
  variant = 'panel',
}: GeneralDateRangeCalendarProps) {
  const range = { start, end };
  // Computed on the first render only. A later change of initialMonth or of the range does not
  // turn the page; giving the component a new key does.
  const [month, setMonth] = useState(() => getInitialMonth(initialMonth, range));
  // Builds one arrow button; count is the number of months to move, -1 or 1 here. The arrows
  // ignore min and max, so a month without any enabled day can be shown.
  const turn = (count: number, label: string, Icon: typeof ChevronLeft) => (
    <GeneralPressable
      className={styles['turn']}
      accessibilityLabel={label}
      onPress={() => setMonth(addMonths(month, count))}
    >
      <Icon size={16} aria-hidden />
    </GeneralPressable>
  );
  return (
    <div className={classes(styles['calendar'], variant === 'panel' && styles['panel'])}>
      <div className={styles['header']}>
        {turn(-1, '上个月', ChevronLeft)}
        <span className={styles['month']} aria-live="polite">
          {formatMonthLabel(month)}
        </span>
        {turn(1, '下个月', ChevronRight)}
      </div>
      <CalendarGrid
        month={month}
        range={range}
        min={min}
        max={max}
        onMonth={setMonth}
        onPick={(day) => {
          // The grid also offers days of the neighbouring months, so a pick there turns to that
          // month.
          setMonth(getMonthKey(day));
          // The range of this render and the new day give the next range. It may still lack an
          // end, and the confirm button stays disabled until isValidDateRange accepts it.
          onChange(resolveDateSelection(range, day));
        }}
      />
      {showFooter ? (
        <div className={styles['footer']}>
          <div className={styles['summary']} aria-live="polite">
            {formatRangeSummary(range)}
          </div>
          <div className={styles['actions']}>
            <GeneralPressable
              className={styles['clear']}
              accessibilityLabel="清空日期范围"
              onPress={() => onChange({ start: '', end: '' })}
            >
              清空
            </GeneralPressable>
            {onCancel ? (
              <GeneralPressable className={styles['cancel']} onPress={() => onCancel()}>
                取消
              </GeneralPressable>
            ) : null}
            {onConfirm ? (
              <NextStepButton
                text="确定"
                disabled={!isValidDateRange(range)}
                onPress={() => onConfirm()}
                textSize={14}
                borderRadius={8}
                paddingVertical={6}
              />
            ) : null}
          </div>
        </div>
      ) : null}
    </div>
  );
}
