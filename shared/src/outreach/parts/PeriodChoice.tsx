import { Check, ChevronLeft } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralDateRangeCalendar, isValidDateRange } from '@/design/controls/date';
import { ControlGroup } from '@/design/controls/group';
import type { PeriodChange, PeriodOptions, PeriodValue } from './period';
import styles from './period.module.css';

interface PeriodChoiceProps {
  value: PeriodValue;
  options: PeriodOptions;
  busy?: boolean;
  onChange: (change: PeriodChange) => void;
}

/** The list of periods, and behind "custom" a calendar. Opens on what holds; key it by opening. */
export function PeriodChoice({ value, options, busy = false, onChange }: PeriodChoiceProps) {
  const [range, setRange] = useState({ start: value.start, end: value.end });
  const [isCustom, setCustom] = useState(value.period === 'custom');
  if (!isCustom)
    return (
      <ControlGroup role="radiogroup" label="选择发信记录周期" className={styles.list}>
        {options.map((option) => (
          <button
            key={option.value}
            type="button"
            role="radio"
            aria-checked={option.value === value.period}
            onClick={() => {
              if (option.value !== 'custom') return onChange({ period: option.value });
              setRange({ start: value.start, end: value.end });
              setCustom(true);
            }}
          >
            {option.label}
            {option.value === value.period ? <Check size={15} aria-hidden /> : null}
          </button>
        ))}
      </ControlGroup>
    );
  return (
    <div className={styles.custom}>
      <Button tone="quiet" size="small" Icon={ChevronLeft} onClick={() => setCustom(false)}>
        选择其他时间范围
      </Button>
      <h3>自定义时间段</h3>
      <p>
        已选区间 {range.start || '开始日期'} → {range.end || '结束日期'}
      </p>
      <GeneralDateRangeCalendar {...range} onChange={setRange} showFooter={false} variant="inline" />
      <Button
        tone="primary"
        disabled={busy || !isValidDateRange(range)}
        onClick={() => onChange({ period: 'custom', ...range })}
      >
        确定
      </Button>
    </div>
  );
}
