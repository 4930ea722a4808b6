/** A sentence of a mail with its Chinese translation. Words in braces stand for values. */
export type Sentence = readonly [english: string, chinese: string];
export type Values = Readonly<Record<string, string>>;

export const fill = (text: string, values: Values): string =>
  text.replaceAll(/\{(\w+)\}/g, (_, name: string) => values[name] ?? '');
