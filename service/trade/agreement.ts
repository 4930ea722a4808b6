/** Whether an English name takes "are" rather than "is": "chairs", but not "furniture". */
export const isPlural = (name: string): boolean =>
  / and |(?:feet|teeth|mice|cacti|larvae|dice)$|(?<!s|ga|canva|[gptr]u|poli)s$/.test(name);

const FORMS: Record<string, string> = {
  are: 'is',
  have: 'has',
  they: 'it',
  their: 'its',
  them: 'it',
  ones: 'products',
};
const verbInSingular = (verb: string): string =>
  /^(?:can|cannot|may|must|should|will)$/.test(verb)
    ? verb
    : (FORMS[verb] ?? `${verb.replace(/(?<=[^aeiou])y$/, 'ie').replace(/(?:[sxzo]|[cs]h)$/, '$&e')}s`);

/** Writes a sentence about something whose name is no plural: "Our {goods} is" for "Our {goods} are". */
export function inSingular(sentence: string, subject = 'Our {goods}'): string {
  if (!sentence.startsWith(`${subject} `)) return sentence;
  const rest = sentence
    .slice(subject.length)
    .replaceAll(
      /(?<=^ (?:(?:also|only|rarely|neither) )?|\b(?:they|nor|and(?= (?:are|close|do|have|keep|need|save|start|take) )) )(?!also|only|rarely|neither)\w+/g,
      verbInSingular,
    )
    .replace(/ each(?=\.$)/, '')
    .replaceAll(/\b(?:they|their|them|ones)\b/g, (word) => FORMS[word]!);
  return subject + rest;
}
