export const BILINGUAL_CACHE_LIMIT = 80;

/** What was translated since the start, oldest first, for all blocks that show the same texts. */
export const bilingualCache = new Map<string, readonly string[]>();

export function rememberTranslations(key: string, translations: readonly string[]): void {
  const [oldest] = bilingualCache.keys();
  if (bilingualCache.size >= BILINGUAL_CACHE_LIMIT && oldest !== undefined) bilingualCache.delete(oldest);
  bilingualCache.set(key, translations);
}

const FIRST_HASH = 5381;

/** A short name for the texts of a block. */
export function hashBilingualTexts(texts: readonly string[]): string {
  const joined = texts.join('\0');
  let hash = FIRST_HASH;
  for (let at = 0; at < joined.length; at += 1) hash = (hash * 33 + joined.charCodeAt(at)) | 0;
  return `${joined.length}:${(hash >>> 0).toString(36)}`;
}

const LATIN_LETTER_RE = /[a-z]/i;
/** Chinese alone needs none. */
export const bilingualNeedsTranslation = (text: string): boolean => LATIN_LETTER_RE.test(text);

export type BilingualMode = 'source' | 'target';

/** A text whose translation is missing is shown as it is. */
export const resolveBilingualRows = (
  texts: readonly string[],
  translations: readonly string[],
  mode: BilingualMode,
): readonly string[] => (mode === 'target' ? texts.map((text, at) => translations[at] || text) : texts);
