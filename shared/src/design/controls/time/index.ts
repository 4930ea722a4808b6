export { GeneralTimeField } from './GeneralTimeField';
export {
  clampTimePart,
  formatTimeValue,
  parseTimeValue,
  TIME_FIELD_HOUR_OPTIONS,
  TIME_FIELD_MINUTE_OPTIONS,
} from './time-value';
export { TimePickerColumn } from './TimePickerColumn';
