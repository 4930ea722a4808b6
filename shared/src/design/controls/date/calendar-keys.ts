import { addDays, addMonths, getMonthKey } from './calendar-date';

const DAYS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 };

/** The day to which a key moves the focus; null for keys that do not move it. */
export function moveDay(key: string, day: string): string | null {
  const step = DAYS[key];
  if (step) return addDays(day, step);
  const month = getMonthKey(day);
  if (key === 'Home') return `${month}-01`;
  if (key === 'End') return addDays(`${addMonths(month, 1)}-01`, -1);
  if (key !== 'PageUp' && key !== 'PageDown') return null;
  const target = addMonths(month, key === 'PageUp' ? -1 : 1);
  const last = addDays(`${addMonths(target, 1)}-01`, -1);
  // One month before 31 March is the last day of February.
  const same = `${target}${day.slice(-3)}`;
  return same < last ? same : last;
}
