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

const isQuestion = (line: string) => line.startsWith('? ');
/** Reads a heading, its lines with "? ", and the answer after them. */
function readEntry(area: string, section: string): Entry {
  const [name = '', ...lines] = section.split('\n');
  const questions = lines.filter(isQuestion).map((line) => line.slice(2));
  const answer = lines
    .filter((line) => !isQuestion(line))
    .join('\n')
    .trim();
  // Users also type the heading, which answers suggest, and words of the answer.
  return { area, name, answer, questions: [...questions, name, (answer || name).replaceAll('\n', ' ')] };
}

export const ENTRIES: readonly Entry[] = Object.entries(files).flatMap(([path, text]) =>
  text
    .split(/^## /m)
    .slice(1)
    .map((section) => readEntry(path.slice(2, -3), section)),
);
