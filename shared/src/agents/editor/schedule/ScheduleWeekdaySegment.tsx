import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import { WEEKDAY_OPTIONS, WEEKDAY_SHORT_LABELS } from '../../model/cron';
import choices from '../frame/choices.module.css';
import styles from './schedule.module.css';

interface Props {
  /** 1 is Monday, 7 is Sunday. */
  value: readonly number[];
  onChange: (weekdays: number[]) => void;
  disabled?: boolean;
}

/** Selects weekdays; the last selected one cannot be removed. */
export function ScheduleWeekdaySegment({ value, onChange, disabled = false }: Props) {
  const toggle = (day: number) => {
    if (!value.includes(day)) onChange([...value, day].toSorted((a, b) => a - b));
    else if (value.length > 1) onChange(value.filter((other) => other !== day));
  };
  return (
    <ControlGroup
      role="group"
      label="执行日"
      className={classes(choices.choices, choices.equal, styles.days)}
    >
      {WEEKDAY_OPTIONS.map(({ value: day, label }) => (
        <button
          key={day}
          type="button"
          aria-label={label}
          aria-pressed={value.includes(day)}
          disabled={disabled}
          onClick={() => toggle(day)}
        >
          {WEEKDAY_SHORT_LABELS[day]}
        </button>
      ))}
    </ControlGroup>
  );
}
