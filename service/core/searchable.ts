/** Letters that are one sign of their own, not a letter with a mark. */
const OWN_SIGNS: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe' };

/**
 * A text as searches compare it, in small letters without accents: nobody types "Północ" on a Chinese keyboard. Blanks
 * beside Chinese signs do not count.
 */
export const searchable = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFKD')
    .replaceAll(/[\u0300-\u036F]/g, '')
    .replaceAll(/[łøđıßæœ]/g, (sign) => OWN_SIGNS[sign] ?? sign)
    .replaceAll(/[‘’]/g, "'")
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/ (?=[\p{sc=Han}&])|(?<=[\p{sc=Han}&]) /gu, '')
    .normalize('NFC')
    .trim();
