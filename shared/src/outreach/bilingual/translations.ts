import { hashText } from '@/platform/text-hash';

export const BILINGUAL_CACHE_LIMIT = 80;

/** Translations of this session by text hash, oldest first; shared by all components that show the same texts. */
export const bilingualCache = new Map<string, readonly string[]>();

export function cacheTranslations(key: string, translations: readonly string[]): void {
  const [oldest] = bilingualCache.keys();
  if (bilingualCache.size >= BILINGUAL_CACHE_LIMIT && oldest !== undefined) bilingualCache.delete(oldest);
  bilingualCache.set(key, translations);
}

/** The cache key for a group of texts. */
export const hashBilingualTexts = (texts: readonly string[]): string => hashText(texts.join('\0'));

/** Letters that are not Chinese, such as Latin, Cyrillic, Arabic, Hangul and Kana. */
const FOREIGN_LETTER = /[^\P{L}\p{Script=Han}]/u;
export const bilingualNeedsTranslation = (text: string): boolean => FOREIGN_LETTER.test(text);

/** The texts to show. Falls back to the original where a translation is missing. */
export const resolveBilingualRows = (
  texts: readonly string[],
  translations: readonly string[],
  isTranslated: boolean,
): readonly string[] => (isTranslated ? texts.map((text, index) => translations[index] || text) : texts);
