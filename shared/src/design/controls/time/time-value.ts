export const TIME_FIELD_HOUR_OPTIONS: readonly number[] = Array.from({ length: 24 }, (_, hour) => hour);
export const TIME_FIELD_MINUTE_OPTIONS: readonly number[] = Array.from({ length: 60 }, (_, minute) => minute);

export const clampTimePart = (value: number, min: number, max: number): number =>
  Math.min(Math.max(value, min), max);

const readPart = (text: string | undefined, max: number): number =>
  clampTimePart(Number.parseInt(text ?? '', 10) || 0, 0, max);

/** Also parses incomplete and invalid times: "7:5" is 07:05, "25:70" is 23:59, other text is 00:00. */
export function parseTimeValue(value: string | null | undefined): { hour: number; minute: number } {
  const [hour, minute] = (value ?? '').split(':');
  return { hour: readPart(hour, 23), minute: readPart(minute, 59) };
}

export const formatTimePart = (value: number): string => String(value).padStart(2, '0');

export const formatTimeValue = (hour: number, minute: number): string =>
  `${formatTimePart(hour)}:${formatTimePart(minute)}`;
