/** Letters that Unicode normalization does not decompose. */
const SPECIAL_LETTERS: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe' };

/**
 * Normalizes text for local searches:
 * - ignores case and accents ("polnoc" finds "Północ")
 * - treats "。" as "." and curly as straight apostrophes ("acme。com", "O’Neil")
 * - ignores spaces next to Chinese characters and "&" ("德国LED" finds "德国 LED 灯具")
 */
export const normalizeForSearch = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFKD')
    .replaceAll(/[\u0300-\u036F]/g, '')
    .replaceAll(/[łøđıßæœ]/g, (letter) => SPECIAL_LETTERS[letter] ?? letter)
    .replaceAll('。', '.')
    .replaceAll(/[‘’]/g, "'")
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/ (?=[\p{sc=Han}&])|(?<=[\p{sc=Han}&]) /gu, '')
    .normalize('NFC')
    .trim();
