import zones from './time-zones.txt?raw';

/** The time zone in which most companies of a country are. */
const ZONES = new Map(zones.split('\n').map((line) => line.split(' ') as [country: string, zone: string]));
const formats = new Map<string, Intl.DateTimeFormat>();

/** "2026-03-07 14:05" in a time zone. */
export function formatIn(timeZone: string, time: string | number): string {
  const format =
    formats.get(timeZone) ??
    new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'short' });
  formats.set(timeZone, format);
  return format.format(new Date(time));
}
export const beijingTime = (time: string): string => formatIn('Asia/Shanghai', time);

const zoneOf = (country = ''): string => ZONES.get(country.toUpperCase()) ?? 'UTC';
/** Local date and time in a country. */
export const localTimeIn = (country: string | undefined, time: string): string =>
  formatIn(zoneOf(country), time);

/** The customer's local time when the mail was sent. */
export function sentLocalTime(country = '', sent_at = '') {
  const sent_timezone = zoneOf(country);
  return { sent_at_local: formatIn(sent_timezone, sent_at).replace(' ', 'T'), sent_timezone };
}
