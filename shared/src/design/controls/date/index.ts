export * from './calendar-date';
export { isDateInRange, isValidDateRange, resolveDateSelection } from './date-range';
export { GeneralDateField } from './GeneralDateField';
export { GeneralDateRangeCalendar } from './GeneralDateRangeCalendar';
export { openWebDatePicker } from './open-web-date-picker';
