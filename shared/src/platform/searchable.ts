/** Letters that are one sign of their own, not a letter with a mark. */
const OWN_SIGNS: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe' };

/**
 * A text as searches compare it, in small letters without accents: nobody types "Północ" on a Chinese keyboard. The full
 * stop of an input method is a plain one: "acme。com" finds acme.com. Blanks beside Chinese signs are a matter of taste:
 * "德国LED" finds "德国 LED 灯具", and so are those beside "&". Word and input methods write O’Neil for O'Neil.
 */
export const searchable = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .normalize('NFKD')
    .replaceAll(/[\u0300-\u036F]/g, '')
    .replaceAll(/[łøđıßæœ]/g, (sign) => OWN_SIGNS[sign] ?? sign)
    .replaceAll('。', '.')
    .replaceAll(/[‘’]/g, "'")
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/ (?=[\p{sc=Han}&])|(?<=[\p{sc=Han}&]) /gu, '')
    .normalize('NFC')
    .trim();
