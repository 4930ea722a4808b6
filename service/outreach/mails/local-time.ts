/** The time zone in which most companies of a country are. */
const ZONES: Partial<Record<string, string>> = {
  DE: 'Europe/Berlin',
  FR: 'Europe/Paris',
  US: 'America/New_York',
  GB: 'Europe/London',
  MX: 'America/Mexico_City',
  PL: 'Europe/Warsaw',
  IT: 'Europe/Rome',
  ES: 'Europe/Madrid',
  NL: 'Europe/Amsterdam',
  CL: 'America/Santiago',
  AE: 'Asia/Dubai',
  VN: 'Asia/Ho_Chi_Minh',
  TH: 'Asia/Bangkok',
  ZA: 'Africa/Johannesburg',
  NO: 'Europe/Oslo',
  JP: 'Asia/Tokyo',
  BR: 'America/Sao_Paulo',
  CA: 'America/Toronto',
  AU: 'Australia/Sydney',
  NZ: 'Pacific/Auckland',
  KR: 'Asia/Seoul',
  IN: 'Asia/Kolkata',
  ID: 'Asia/Jakarta',
  MY: 'Asia/Kuala_Lumpur',
  PH: 'Asia/Manila',
  SG: 'Asia/Singapore',
  PK: 'Asia/Karachi',
  BD: 'Asia/Dhaka',
  RU: 'Europe/Moscow',
  UA: 'Europe/Kyiv',
  KZ: 'Asia/Almaty',
  TR: 'Europe/Istanbul',
  SA: 'Asia/Riyadh',
  QA: 'Asia/Qatar',
  KW: 'Asia/Kuwait',
  IL: 'Asia/Jerusalem',
  EG: 'Africa/Cairo',
  NG: 'Africa/Lagos',
  KE: 'Africa/Nairobi',
  GH: 'Africa/Accra',
  MA: 'Africa/Casablanca',
  SE: 'Europe/Stockholm',
  DK: 'Europe/Copenhagen',
  FI: 'Europe/Helsinki',
  BE: 'Europe/Brussels',
  AT: 'Europe/Vienna',
  CH: 'Europe/Zurich',
  PT: 'Europe/Lisbon',
  GR: 'Europe/Athens',
  CZ: 'Europe/Prague',
  HU: 'Europe/Budapest',
  RO: 'Europe/Bucharest',
  IE: 'Europe/Dublin',
  AR: 'America/Buenos_Aires',
  CO: 'America/Bogota',
  PE: 'America/Lima',
};
const formats = new Map<string, Intl.DateTimeFormat>();

function formatIn(timeZone: string, time: string): string {
  const format =
    formats.get(timeZone) ??
    new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'short' });
  formats.set(timeZone, format);
  return format.format(new Date(time));
}
export const beijingTime = (time: string): string => formatIn('Asia/Shanghai', time);

const zoneOf = (country = ''): string => ZONES[country.toUpperCase()] ?? 'UTC';
/** Local date and time in a country. */
export const localTimeIn = (country: string | undefined, time: string): string =>
  formatIn(zoneOf(country), time);

/** The customer's local time when the mail was sent. */
export function sentLocalTime(country = '', sent_at = '') {
  const sent_timezone = zoneOf(country);
  return { sent_at_local: formatIn(sent_timezone, sent_at).replace(' ', 'T'), sent_timezone };
}
