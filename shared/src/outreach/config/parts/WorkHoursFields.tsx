import { GeneralFormField } from '@/design/controls/field';
import { GeneralSelect } from '@/design/controls/select';
import { GeneralTimeField } from '@/design/controls/time';
import { DEFAULT_TIMEZONE, OUTREACH_TIMEZONE_OPTIONS } from '../../model/timezones';
import { buildOutreachWorkHours, parseOutreachWorkHours } from '../../model/work-hours';
import { DurationField } from './DurationField';
import styles from './parts.module.css';

const DEFAULT_HOURS = { start: '09:00', durationHours: 8 };

interface WorkHoursFieldsProps {
  workHours: string;
  timezone: string;
  readOnly?: boolean;
  hasError?: boolean;
  onChangeWorkHours: (hours: string) => void;
  /** Undefined makes the time zone read-only. */
  onChangeTimezone: ((zone: string) => void) | undefined;
}

/** Start time, duration and time zone of an assistant's work. */
export function WorkHoursFields(props: WorkHoursFieldsProps) {
  const { workHours, timezone, readOnly = false, hasError = false } = props;
  const { onChangeWorkHours, onChangeTimezone } = props;
  const { start, durationHours } = parseOutreachWorkHours(workHours) ?? DEFAULT_HOURS;
  return (
    <div className={styles.hours}>
      <GeneralFormField label="开始时间" hasError={hasError}>
        <GeneralTimeField
          value={start}
          fullWidth
          readOnly={readOnly}
          hasError={hasError}
          onChange={(time) => onChangeWorkHours(buildOutreachWorkHours(time, durationHours))}
        />
      </GeneralFormField>
      <GeneralFormField label="工作时长" helperText="最多 24 小时" hintBeside hasError={hasError}>
        <DurationField
          hours={durationHours}
          readOnly={readOnly}
          hasError={hasError}
          onChange={(hours) => onChangeWorkHours(buildOutreachWorkHours(start, hours))}
        />
      </GeneralFormField>
      <GeneralFormField label="时区">
        <GeneralSelect
          value={timezone || DEFAULT_TIMEZONE}
          options={OUTREACH_TIMEZONE_OPTIONS}
          readOnly={readOnly || !onChangeTimezone}
          onChange={(zone) => onChangeTimezone?.(zone)}
        />
      </GeneralFormField>
    </div>
  );
}
