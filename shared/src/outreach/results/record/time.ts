const two = (part: number) => String(part).padStart(2, '0');

/** Milliseconds since 1970; null for nothing, or what is no time. */
export function parseIsoTime(text: string | null | undefined): number | null {
  const time = text ? Date.parse(text) : NaN;
  return Number.isNaN(time) ? null : time;
}

/** "03-04 09:30", with the year when it is another one than this. What is no time is cut where month to minute stand. */
export function formatEmailRecordTime(text: string | null | undefined, now = new Date()): string {
  if (!text) return '';
  const time = parseIsoTime(text);
  if (time === null) return text.replace('T', ' ').slice(5, 16);
  const date = new Date(time);
  const day = `${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  const year = date.getFullYear() === now.getFullYear() ? '' : `${date.getFullYear()}-`;
  return `${year}${day} ${two(date.getHours())}:${two(date.getMinutes())}`;
}

/** The day on the user's own calendar, as in "2025-03-04". */
export const localDayKey = (date: Date): string =>
  `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

export function formatEmailRecordDayLabel(day: string | null | undefined, now = new Date()): string {
  if (!day) return '未知日期';
  if (day === localDayKey(now)) return '今天';
  if (day === localDayKey(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1))) return '昨天';
  const [year, month, date] = day.split('-').map(Number);
  if (!year || !month || !date) return day;
  return `${month}月${date}日 周${'日一二三四五六'[new Date(year, month - 1, date).getDay()]}`;
}
