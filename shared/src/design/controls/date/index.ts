export * from './calendar-date';
export { isDateInRange, isValidDateRange, resolveDateSelection, type DateRange } from './date-range';
export { GeneralDateField, type GeneralDateFieldProps } from './GeneralDateField';
export { GeneralDateRangeCalendar, type GeneralDateRangeCalendarProps } from './GeneralDateRangeCalendar';
export { openWebDatePicker, type DatePickerRequest } from './open-web-date-picker';
