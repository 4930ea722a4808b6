/** "07" for 7. */
export const twoDigits = (value: number | string): string => String(value).padStart(2, '0');

/** As in "09:05", by the clock of this device. */
export const clockTime = (date: Date): string =>
  `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;

/** As in "03-07". */
export const monthAndDay = (date: Date): string =>
  `${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
