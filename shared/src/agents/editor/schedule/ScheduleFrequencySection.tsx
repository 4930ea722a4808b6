import { Clock } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import { GeneralTimeField } from '@/design/controls/time';
import type { AgentScheduleUpdate } from '../../model/schedule';
import {
  formatTimeDisplay,
  getScheduleFrequencyFields,
  mergeScheduleFrequencyFields,
  type ScheduleFrequencyFields,
} from '../../model/schedule-frequency';
import choices from '../frame/choices.module.css';
import styles from './schedule.module.css';
import { ScheduleWeekdaySegment } from './ScheduleWeekdaySegment';

const WORKDAY_WEEKDAYS = [1, 2, 3, 4, 5];
const isWorkdaySelection = (weekdays: readonly number[]): boolean =>
  weekdays.length === 5 && WORKDAY_WEEKDAYS.every((day) => weekdays.includes(day));

/** "每周" keeps the selected weekdays; Monday to Friday are shown as "工作日". */
const CHOICES: readonly (Partial<ScheduleFrequencyFields> & { label: string })[] = [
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
  const { frequency, time, weekdays } = getScheduleFrequencyFields(form);
  const change = (fields: Partial<ScheduleFrequencyFields>) =>
    onChange(mergeScheduleFrequencyFields(form, fields));
  const isWeekly = frequency === 'weekly';
  const selectedLabel = !isWeekly ? '每日' : isWorkdaySelection(weekdays) ? '工作日' : '每周';
  return (
    <div className={styles.part}>
      <h4>
        <Clock size={16} aria-hidden />
        执行频率
      </h4>
      <ControlGroup role="radiogroup" label="执行频率" className={classes(choices.choices, choices.equal)}>
        {CHOICES.map(({ label, ...fields }) => (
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
        {isWeekly ? (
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
