import { CalendarDays, ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import {
  EMAIL_RECORD_PERIOD_OPTIONS,
  type PeriodChange,
  type PeriodOptions,
  type PeriodValue,
} from './period';
import styles from './period.module.css';
import { PeriodChoice } from './PeriodChoice';

interface EmailRecordsPeriodPickerProps {
  value: PeriodValue;
  /** Names the selected period. */
  label: string;
  busy?: boolean;
  options?: PeriodOptions;
  onChange: (change: PeriodChange) => void;
}

export function EmailRecordsPeriodPicker(props: EmailRecordsPeriodPickerProps) {
  const { value, label, busy = false, onChange, options = EMAIL_RECORD_PERIOD_OPTIONS } = props;
  const [isOpen, setOpen] = useState(false);
  /** The panel's key: each opening starts with the current value, even while the panel is still fading out. */
  const [openingCount, setOpeningCount] = useState(0);
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      matchTriggerWidth
      matchTriggerMinWidth={320}
      content={
        <div className={styles.panel}>
          <PeriodChoice
            key={openingCount}
            value={value}
            options={options}
            busy={busy}
            onChange={(change) => {
              setOpen(false);
              onChange(change);
            }}
          />
        </div>
      }
    >
      <button
        type="button"
        className={styles.trigger}
        aria-label="选择发信记录周期"
        aria-expanded={isOpen}
        data-active={value.period !== 'all' || undefined}
        onClick={() => {
          if (!isOpen) setOpeningCount(openingCount + 1);
          setOpen(!isOpen);
        }}
      >
        <CalendarDays size={15} aria-hidden />
        <span>{label}</span>
        <ChevronDown size={14} aria-hidden />
      </button>
    </GeneralPopover>
  );
}
