import { ChevronLeft } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralDateRangeCalendar, isValidDateRange } from '@/design/controls/date';
import { ChoiceList } from './ChoiceList';
import type { PeriodChange, PeriodOptions, PeriodValue } from './period';
import styles from './period.module.css';

interface PeriodChoiceProps {
  value: PeriodValue;
  options: PeriodOptions;
  busy?: boolean;
  /** Rendered above the list, but not above the calendar, which has its own back button. */
  head?: ReactNode;
  onChange: (change: PeriodChange) => void;
}

/** A list of periods, with a calendar for "custom". It starts with the current `value`: mount it anew for each opening. */
export function PeriodChoice({ value, options, busy = false, head, onChange }: PeriodChoiceProps) {
  const [isCustom, setCustom] = useState(value.period === 'custom');
  if (isCustom)
    return <CustomPeriod value={value} busy={busy} onBack={() => setCustom(false)} onChange={onChange} />;
  return (
    <>
      {head}
      <ChoiceList
        label="选择发信记录周期"
        options={options}
        value={value.period}
        onChoose={(period) => (period === 'custom' ? setCustom(true) : onChange({ period }))}
      />
    </>
  );
}

interface CustomPeriodProps extends Pick<PeriodChoiceProps, 'value' | 'onChange'> {
  busy: boolean;
  onBack: () => void;
}

function CustomPeriod({ value, busy, onBack, onChange }: CustomPeriodProps) {
  const [range, setRange] = useState({ start: value.start, end: value.end });
  return (
    <div className={styles.custom}>
      <Button tone="quiet" size="small" Icon={ChevronLeft} onClick={onBack}>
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
