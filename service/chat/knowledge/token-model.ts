/** Latin words, with the blank before Chinese ones, and single characters. */
export const WORD = /[\w%'-]+(?: (?=\p{sc=Han}))?|./gsu;
/** Words are compared in lower case; '' stands for blanks, the beginning and the end. */
export const tokenOf = (word: string): string => word.trim().toLowerCase();

/** The tokens that follow others, with their number of occurrences. */
class Followers extends Map<string, number> {
  total = 0;
}

/** Keys for any context, the last token, and the last two. */
const contexts = (second: string, first: string): string[] => ['', `${first}\t`, `${second}\n${first}\t`];

/**
 * Learns from texts which tokens follow two others, and returns the logarithm of a token's share (Witten-Bell smoothing). `unseen`
 * is the share of a token that no text contains.
 */
export function learnTokens(texts: readonly string[], unseen: number) {
  const all = new Map<string, Followers>();
  for (const text of texts) {
    let [second, first] = ['', ''];
    for (const token of [...(text.match(WORD) ?? []), ''].map(tokenOf)) {
      for (const context of contexts(second, first)) {
        const followers = all.get(context) ?? new Followers();
        followers.set(token, (followers.get(token) ?? 0) + 1);
        followers.total += 1;
        all.set(context, followers);
      }
      [second, first] = [first, token];
    }
  }
  return (token: string, second = '', first = ''): number => {
    let share = unseen;
    for (const context of contexts(second, first)) {
      const followers = all.get(context);
      if (!followers) break;
      const weight = 3 * followers.size;
      share = ((followers.get(token) ?? 0) + weight * share) / (followers.total + weight);
    }
    return Math.log(share);
  };
}
