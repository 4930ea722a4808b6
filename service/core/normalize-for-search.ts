/** Letters that Unicode does not decompose into a base letter and an accent. */
const UNDECOMPOSED: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe' };

/**
 * Normalises a text for searching: lower case, without accents, since "Północ" is hard to type on a Chinese
 * keyboard. Blanks beside Chinese characters are ignored.
 */
export const normalizeForSearch = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFKD')
    .replaceAll(/[\u0300-\u036F]/g, '')
    .replaceAll(/[łøđıßæœ]/g, (sign) => UNDECOMPOSED[sign] ?? sign)
    .replaceAll(/[‘’]/g, "'")
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/ (?=[\p{sc=Han}&])|(?<=[\p{sc=Han}&]) /gu, '')
    .normalize('NFC')
    .trim();
