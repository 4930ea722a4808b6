import { getEnvVar } from '../settings';

const reason = (failure: unknown): string => (failure instanceof Error ? failure.message : String(failure));

const xor = (text: string, key: string): string => {
  if (!key) throw new Error('no scrambling key is configured');
  let result = '';
  for (let index = 0; index < text.length; index++) {
    result += String.fromCharCode(text.charCodeAt(index) ^ key.charCodeAt(index % key.length));
  }
  return result;
};

/** Obfuscates stored texts; this is not encryption. Accepts characters below 256 only. */
export const createScrambler = (key: () => string) => ({
  encrypt(text: string): string {
    try {
      return btoa(xor(text, key()));
    } catch (error) {
      throw new Error(`Encryption failed: ${reason(error)}`, { cause: error });
    }
  },
  decrypt(text: string): string {
    try {
      return xor(atob(text), key());
    } catch (error) {
      throw new Error(`Decryption failed: ${reason(error)}`, { cause: error });
    }
  },
});

/** Values can only be read with the key that wrote them, so a deployment must not change its key. */
export const SimpleCrypto = createScrambler(() => getEnvVar('STORAGE_SCRAMBLING_KEY', ''));

/** Marks a digit of the text itself, which would otherwise read as a run length. */
const LITERAL = '\u001a';
const needsEscape = (character: string): boolean =>
  character === LITERAL || (character >= '0' && character <= '9');

export const SimpleCompression = {
  compress(text: string): string {
    let coded = '';
    for (let start = 0; start < text.length;) {
      const character = text.charAt(start);
      let end = start + 1;
      while (text.charAt(end) === character) end++;
      coded += (end - start > 1 ? end - start : '') + (needsEscape(character) ? LITERAL : '') + character;
      start = end;
    }
    return coded;
  },
  decompress(coded: string): string {
    try {
      // oxlint-disable-next-line no-control-regex -- the mark is a control character on purpose
      return coded.replace(/(\d*)(\u001a?)([^])/g, (_, count: string, mark: string, character: string) => {
        if (!mark && needsEscape(character)) throw new Error('a run has no character');
        return character.repeat(count ? Number(count) : 1);
      });
    } catch (error) {
      throw new Error(`Decompression failed: ${reason(error)}`, { cause: error });
    }
  },
};
