/** Something that the assistant can do or answer. */
export interface Entry {
  /** The file in which it stands. */
  area: string;
  /** Also the text of a button that asks for it. */
  name: string;
  /** Sentences with which users ask for it. ○ stands for any goods. */
  questions: string[];
  /** The answer in Markdown; '' if code answers. */
  answer: string;
}

const files = import.meta.glob<string>('./*.md', { eager: true, query: '?raw', import: 'default' });
const examples = import.meta.glob<string>('./examples/*.txt', {
  eager: true,
  query: '?raw',
  import: 'default',
});

/** Splits a file at its headings, each of which begins the first line of its part. */
export const sectionsOf = (text = ''): string[][] =>
  text
    .split(/^## /m)
    .slice(1)
    .map((section) => section.trim().split('\n'));

const isQuestion = (line: string) => line.startsWith('? ');

export const ENTRIES: readonly Entry[] = Object.entries(files).flatMap(([path, text]) => {
  const area = path.slice(2, -3);
  const more = new Map(
    sectionsOf(examples[`./examples/${area}.txt`]).map(([name = '', ...lines]) => [name, lines]),
  );
  return sectionsOf(text).map(([name = '', ...lines]) => {
    const answer = lines
      .filter((line) => !isQuestion(line))
      .join('\n')
      .trim();
    const questions = lines.filter(isQuestion).map((line) => line.slice(2));
    // Users also type the heading, which answers suggest, and words of the answer.
    const typed = [name, (answer || name).replaceAll('\n', ' ')];
    return { area, name, answer, questions: [...questions, ...(more.get(name) ?? []), ...typed] };
  });
});
