/** Formats 7 as "07". */
export const twoDigits = (value: number | string): string => String(value).padStart(2, '0');

/** The local time, as in "09:05". */
export const clockTime = (date: Date): string =>
  `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;

/** The local date, as in "03-07". */
export const monthAndDay = (date: Date): string =>
  `${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
