import { GeneralFormField } from '@/design/controls/field';
import { toggleItem } from '@/platform/toggle-item';
import { parseOutreachWorkHours } from '../../model/work-hours';
import { formatWorkdaysSummary, WORKDAY_OPTIONS } from '../../model/workdays';
import { ChoiceChips } from '../parts/ChoiceChips';
import { WorkHoursFields } from '../parts/WorkHoursFields';
import type { OutreachCoreFieldsV2Props } from '../props';
import styles from './core.module.css';

const DEFAULT_HOURS = { start: '09:00', end: '17:00' };

type Props = Pick<
  OutreachCoreFieldsV2Props,
  | 'workdays'
  | 'workHours'
  | 'timezone'
  | 'readOnly'
  | 'workdayError'
  | 'workHoursError'
  | 'onChangeWorkHours'
  | 'onChangeWorkdays'
  | 'onChangeTimezone'
>;

/** Workdays, working hours and time zone of an assistant. */
export function WorkTime(props: Props) {
  const {
    workdays,
    workHours,
    timezone,
    readOnly = false,
    workdayError = false,
    workHoursError = false,
  } = props;
  const { onChangeWorkHours, onChangeWorkdays, onChangeTimezone } = props;
  const { start, end } = parseOutreachWorkHours(workHours) ?? DEFAULT_HOURS;
  return (
    <div className={styles.time} data-error={workdayError || workHoursError || undefined}>
      <p className={styles.summary}>
        工作时间：{formatWorkdaysSummary(workdays)} · {start}-{end} · {timezone}
      </p>
      <div data-field="schedule.workdays">
        <GeneralFormField label="工作日" required readOnly={readOnly} hasError={workdayError}>
          <ChoiceChips
            choices={WORKDAY_OPTIONS}
            chosen={workdays}
            disabled={readOnly}
            onPress={(day) => {
              const days = toggleItem(workdays, day);
              // The last workday cannot be deselected.
              if (days.length) onChangeWorkdays?.(days);
            }}
          />
        </GeneralFormField>
      </div>
      <div data-field="schedule.work_hours">
        <WorkHoursFields
          workHours={workHours}
          timezone={timezone}
          readOnly={readOnly}
          hasError={workHoursError}
          onChangeWorkHours={onChangeWorkHours}
          onChangeTimezone={onChangeTimezone}
        />
      </div>
    </div>
  );
}
