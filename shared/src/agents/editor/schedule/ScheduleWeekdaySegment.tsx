import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import choices from '../frame/choices.module.css';
import styles from './schedule.module.css';

const WEEKDAYS = ['一', '二', '三', '四', '五', '六', '日'];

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
      {WEEKDAYS.map((name, index) => (
        <button
          key={name}
          type="button"
          aria-label={`周${name}`}
          aria-pressed={value.includes(index + 1)}
          disabled={disabled}
          onClick={() => toggle(index + 1)}
        >
          {name}
        </button>
      ))}
    </ControlGroup>
  );
}
