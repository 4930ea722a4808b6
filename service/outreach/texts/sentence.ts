/** A sentence of a mail with its Chinese translation. Words in braces stand for values. */
export type Sentence = readonly [english: string, chinese: string];
/** Reads "Hello, = 你好：". */
export function readSentence(line: string): Sentence {
  const [english = '', chinese = ''] = line.split(' = ');
  return [english, chinese];
}
export type Values = Readonly<Record<string, string>>;

export const fill = (text: string, values: Values): string =>
  text.replaceAll(/\{(\w+)\}/g, (_, name: string) => values[name] ?? '');
