/** A part of a page, by its position in the markdown. */
interface Part {
  start: number;
  end: number;
}
interface Change {
  /** How a user may ask for it; shown when a request is not understood. */
  example: string;
  /** The last group is passed to `apply`. */
  words: RegExp;
  /** Returns the new text of the part that the request names. */
  apply: (text: string, words: string) => string;
}

const sentencesOf = (text: string): string[] => text.match(/[^。！？]+[。！？]?/g) ?? [];
/** Keeps the first half: of the sentences, or of a single sentence. */
function shorten(text: string): string {
  const sentences = sentencesOf(text);
  const pieces = sentences.length > 1 ? sentences : (text.match(/[^，。]+[，。]?/g) ?? []);
  return pieces
    .slice(0, Math.ceil(pieces.length / 2))
    .join('')
    .replace(/，$/, '。');
}
const numberOf = (text: string): number =>
  Number(text) || '一二三四五六七八九'.indexOf(text.replace('两', '二')) + 1;

/** All changes that the assistant can make to a page, the most specific first. */
const CHANGES: readonly Change[] = [
  { example: '最后一段改成「暂无」', words: /[改换]成\s*[「“](.+?)[」”]/, apply: (_, words) => words },
  {
    example: '把第二章改成三句话',
    words: /[成到]\s*([一两二三四五六七八九\d])\s*句/,
    apply: (text, count) => sentencesOf(text).slice(0, numberOf(count)).join(''),
  },
  {
    example: '把第一段改成两段',
    words: /成(两)段/,
    apply(text) {
      const sentences = sentencesOf(text);
      const half = Math.ceil(sentences.length / 2);
      return [sentences.slice(0, half), sentences.slice(half)]
        .map((part) => part.join(''))
        .join('\n\n')
        .trim();
    },
  },
  { example: '把第一段改短', words: /(短|精简)/, apply: shorten },
  { example: '删掉第二段', words: /(删|去掉)/, apply: () => '' },
  {
    example: '在第二章加一段：支持小批量试单',
    words: /[加补][^：:]*[：:]\s*([\s\S]+)$/,
    apply: (text, words) => `${text.trimEnd()}\n\n${words}`,
  },
];
export const EXAMPLES = ['把“灯具”改成“灯饰”', ...CHANGES.map(({ example }) => example)];

/** The chapters that the client shows, without their headings. It shows the title of a document as the first one, but not a page's. */
function chaptersOf(markdown: string, isDocument: boolean): (Part & { heading: string })[] {
  const headings = [...markdown.matchAll(/^##? (.+)\n+/gm)];
  if (!isDocument && markdown.startsWith('# ')) headings.shift();
  return headings.map(({ 0: line, 1: heading = '', index }, at) => ({
    heading,
    start: index + line.length,
    end: headings[at + 1]?.index ?? markdown.length,
  }));
}
const paragraphsOf = (markdown: string): Part[] =>
  [...markdown.matchAll(/^(?![#|>`!\s])[^\n]+(?:\n[^\n]+)*/gm)].map(({ 0: text, index }) => ({
    start: index,
    end: index + text.length,
  }));

/** Finds a selected text, which lacks the marks of headings and lists. */
function findPassage(markdown: string, passage: string): Part | undefined {
  const words = passage.split(/\s+/).map((word) => word.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`));
  const found = new RegExp(words.join(String.raw`[\s#>*-]+`)).exec(markdown);
  return found ? { start: found.index, end: found.index + found[0].length } : undefined;
}

/** What a request is about: the selected passage, the chapter or paragraph that it names, else the first paragraph. */
function partNamed(
  markdown: string,
  passage: string,
  request: string,
  isDocument: boolean,
): Part | undefined {
  if (passage) return findPassage(markdown, passage);
  const chapters = chaptersOf(markdown, isDocument);
  const chapter = chapters.find(({ heading }) => request.includes(`「${heading}」`));
  if (chapter) return chapter;
  const [, number = '一', unit = '段'] = /第([一二三四五六七八九\d])(章|节|段)/.exec(request) ?? [];
  const parts = unit === '段' ? paragraphsOf(markdown) : chapters;
  return request.includes('最后') ? parts.at(-1) : parts[numberOf(number) - 1];
}

/** The page with the change that a request asks for; the same page if there is none. */
export function rewritePage(markdown: string, passage: string, request: string, isDocument = false): string {
  const [, from, to = ''] = /[“"「]([^”"」]+)[”"」]\s*[改换]成\s*[“"「]([^”"」]+)[”"」]/.exec(request) ?? [];
  if (from) return markdown.replaceAll(from, () => to);
  const change = CHANGES.find(({ words }) => words.test(request));
  const part = partNamed(markdown, passage, request, isDocument);
  if (!change || !part) return markdown;
  const text = markdown.slice(part.start, part.end);
  const changed = change.apply(text.trim(), change.words.exec(request)?.at(-1) ?? '');
  return `${markdown.slice(0, part.start)}${changed}${text.endsWith('\n') ? '\n\n' : ''}${markdown.slice(part.end)}`
    .replaceAll(/\n{3,}/g, '\n\n')
    .replace(/\n*$/, '\n');
}
