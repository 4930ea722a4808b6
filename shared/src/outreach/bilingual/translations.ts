import { hashText } from '@/platform/text-hash';

export const BILINGUAL_CACHE_LIMIT = 80;

/** What was translated since the start, oldest first, for all blocks that show the same texts. */
export const bilingualCache = new Map<string, readonly string[]>();

export function rememberTranslations(key: string, translations: readonly string[]): void {
  const [oldest] = bilingualCache.keys();
  if (bilingualCache.size >= BILINGUAL_CACHE_LIMIT && oldest !== undefined) bilingualCache.delete(oldest);
  bilingualCache.set(key, translations);
}

/** A short name for the texts of a block. */
export const hashBilingualTexts = (texts: readonly string[]): string => hashText(texts.join('\0'));

/** Any letter that is not Chinese, also Cyrillic, Arabic, Hangul or Kana. */
const FOREIGN_LETTER_RE = /[^\P{L}\p{Script=Han}]/u;
/** Chinese alone needs none. */
export const bilingualNeedsTranslation = (text: string): boolean => FOREIGN_LETTER_RE.test(text);

export type BilingualMode = 'source' | 'target';

/** A text whose translation is missing is shown as it is. */
export const resolveBilingualRows = (
  texts: readonly string[],
  translations: readonly string[],
  mode: BilingualMode,
): readonly string[] => (mode === 'target' ? texts.map((text, at) => translations[at] || text) : texts);
