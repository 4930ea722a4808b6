import { Clock } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import { GeneralTimeField } from '@/design/controls/time';
import type { AgentScheduleDraft } from '../../model/cron';
import type { AgentScheduleUpdate } from '../../model/schedule';
import {
  formatTimeDisplay,
  getScheduleFrequencyFields,
  mergeScheduleFrequencyFields,
} from '../../model/schedule-frequency';
import choiceStyles from '../frame/choices.module.css';
import styles from './schedule.module.css';
import { ScheduleWeekdaySegment } from './ScheduleWeekdaySegment';

const WORKDAY_WEEKDAYS = [1, 2, 3, 4, 5];
const isWorkdaySelection = (weekdays: readonly number[]): boolean =>
  weekdays.length === 5 && WORKDAY_WEEKDAYS.every((day) => weekdays.includes(day));

/** "每周" keeps the selected weekdays; Monday to Friday are shown as "工作日". */
const CHOICES: readonly (Partial<AgentScheduleDraft> & { label: string })[] = [
  { label: '每日', frequency: 'daily' },
  { label: '每周', frequency: 'weekly' },
  { label: '工作日', frequency: 'weekly', weekdays: WORKDAY_WEEKDAYS },
];

interface Props {
  form: AgentScheduleUpdate;
  onChange: (form: AgentScheduleUpdate) => void;
  disabled?: boolean;
}

/** The days and time of automatic runs. */
export function ScheduleFrequencySection({ form, onChange, disabled = false }: Props) {
  const { frequency, time, weekdays, dayOfMonth } = getScheduleFrequencyFields(form);
  const change = (fields: Partial<AgentScheduleDraft>) =>
    onChange(mergeScheduleFrequencyFields(form, fields));
  const selectedLabel = {
    daily: '每日',
    weekly: isWorkdaySelection(weekdays) ? '工作日' : '每周',
    monthly: `每月${dayOfMonth}日`,
  }[frequency];
  // The form keeps the monthly schedules of other clients, but creates none.
  const choices = frequency === 'monthly' ? [...CHOICES, { label: selectedLabel }] : CHOICES;
  return (
    <div className={styles.part}>
      <h4>
        <Clock size={16} aria-hidden />
        执行频率
      </h4>
      <ControlGroup
        role="radiogroup"
        label="执行频率"
        className={classes(choiceStyles.choices, choiceStyles.equal)}
      >
        {choices.map(({ label, ...fields }) => (
          <button
            key={label}
            type="button"
            role="radio"
            aria-checked={label === selectedLabel}
            disabled={disabled}
            onClick={() => change(fields)}
          >
            {label}
          </button>
        ))}
      </ControlGroup>
      <div className={styles.time}>
        <span>执行时间</span>
        {frequency === 'weekly' ? (
          <ScheduleWeekdaySegment
            value={weekdays}
            onChange={(days) => change({ weekdays: days })}
            disabled={disabled}
          />
        ) : null}
        <GeneralTimeField
          value={time}
          onChange={(picked) => change({ time: picked })}
          disabled={disabled}
          placement="bottom-end"
          formatDisplay={formatTimeDisplay}
        />
      </div>
    </div>
  );
}
