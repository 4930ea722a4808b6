/** A sentence of a mail with its Chinese translation. Words in braces stand for values. */
export type Sentence = readonly [english: string, chinese: string];
/** Reads "Hello, = 你好：". Both may have other wordings after a "|" (`wordings.ts`). */
export function readSentence(line: string): Sentence {
  const [english = '', chinese = ''] = line.split(' = ');
  return [english.split(' | ')[0]!, chinese.split(' | ')[0]!];
}
/** The cells of a table's lines, separated by tabs. */
export const rowsOf = (table: string): string[][] =>
  Array.from(table.trim().split('\n'), (line) => line.split('\t'));
export type Values = Readonly<Record<string, string>>;

/** Only the values that are known. */
export const onlyKnown = <T extends object>(values: T): Partial<T> =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value)) as Partial<T>;

export const fill = (text: string, values: Readonly<Record<string, string | number>>): string =>
  text.replaceAll(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''));

/** A template as a pattern, with a group for each value; `slot` is the pattern of a value. */
export const patternOf = (template: string, slot: (name: string) => string): string =>
  template
    .split(/\{(\w+)\}/)
    .map((part, index) =>
      index % 2 ? `(?<${part}>${slot(part)})` : part.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`),
    )
    .join('');
/** The values with which a template becomes this text; undefined if it cannot. */
export function valuesIn(template: string, text: string): Values | undefined {
  const match = new RegExp(`^${patternOf(template, () => '.+?')}$`).exec(text);
  return match ? (match.groups ?? {}) : undefined;
}
