/** No code is a prefix of another one. */
export const PHONE_COUNTRY_CODES = (
  '971 966 972 852 853 886 380 351 358 420 421 234 254 256 212 213 216 218 220 221 1 7 20 27 30 31 32 33 34 36 39 40 ' +
  '41 43 44 45 46 47 48 49 51 52 53 54 55 56 57 58 60 61 62 63 64 65 66 81 82 84 86 90 91 92 93 94 95 98'
).split(' ');

function splitNationalDigits(digits: string, code: string): string[] {
  const parts = (...ends: number[]) =>
    ends.map((end, index) => digits.slice(ends[index - 1] ?? 0, end)).concat(digits.slice(ends.at(-1)));
  if (code === '1' && digits.length === 10) {
    const [area = '', office = '', line = ''] = parts(3, 6);
    return [`(${area})`, `${office}-${line}`];
  }
  if (code === '86' && (digits.length === 10 || digits.length === 11)) return parts(3, 7);
  if (code === '44' && digits.length >= 10) return parts(4);
  const groups: string[] = [];
  let rest = digits;
  for (; rest.length > 4; rest = rest.slice(3)) groups.push(rest.slice(0, 3));
  return [...groups, rest];
}

/** Returns the digits of the international number: "0044 (0)20 7946" and "+44 20-7946" are equal. */
export const dialledDigits = (phone: string): string =>
  phone.replaceAll('(0)', '').replaceAll(/\D/g, '').replace(/^00/, '');

/**
 * Formats a number like "+86 138 0013 8000". Pass only numbers written with "+": the digits are expected to start
 * with a country code. Other text is returned unchanged.
 */
export function formatPhoneForDisplay(phone: string | null | undefined): string {
  const trimmed = phone?.trim() ?? '';
  const digits = trimmed.replace(/\D/g, '');
  if (digits.length < 7 || digits.length > 15) return trimmed;
  const code = PHONE_COUNTRY_CODES.find((start) => digits.startsWith(start));
  const national = digits.slice(code?.length);
  if (!code || national.length < 4) return trimmed;
  return `+${code} ${splitNationalDigits(national, code).join(' ')}`;
}
