import {
  beginningOf,
  clausesOf,
  countOf,
  isDescription,
  quotedIn,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { entriesIn, paragraphsIn, partNamed, replacePart, sectionNamed, type Part } from './page-parts';

/** Text about a topic from another page. */
export interface Source {
  text: string;
  title: string;
}
interface Page {
  markdown: string;
  /** What the user has selected; '' for nothing. */
  passage: string;
  findSource: (topic: string) => Source | undefined;
}
/** What became of one part of a request: the changed page, or why it stays as it is. */
interface PageEdit {
  markdown?: string;
  note: string;
}

const refuse = (note: string): PageEdit => ({ note });
const textAt = (markdown: string, { start, end }: Part) => markdown.slice(start, end).trim();
const isList = (text: string) => /^(?:[-*]|\d+\.) /.test(text);
const sentencesOf = (text: string): string[] => text.match(/[^。！？；]+[。！？；]?/g) ?? [];

/** Shortens a paragraph, or a list to the number of entries that `size` names. */
function shorten({ markdown, passage }: Page, clause: string, size = clause): PageEdit {
  const named = partNamed(markdown, passage, clause);
  if (!named && (quotedIn(clause) || /第/.test(clause))) return refuse('这一页没有你说的那一段，没有改');
  const area = named ?? { start: 0, end: markdown.length };
  const entries = countOf(size, '条|个|项');
  if (entries) {
    if (!named) return refuse('请说出是哪一节的列表，或先选中它');
    const removed = entriesIn(markdown, area).slice(entries);
    const [first, last] = [removed[0], removed.at(-1)];
    if (!first || !last) return refuse(`这里没有超过 ${entries} 条的列表，没有改`);
    return {
      markdown: replacePart(markdown, { start: first.start, end: last.end }, ''),
      note: `列表只留下前 ${entries} 条`,
    };
  }
  const texts =
    passage && named
      ? [named]
      : paragraphsIn(markdown, area).filter((part) => !isList(textAt(markdown, part)));
  const [longest] = texts.toSorted((a, b) => b.end - b.start - (a.end - a.start));
  if (!longest) return refuse('这里没有可以改短的段落');
  const text = textAt(markdown, longest);
  const sentences = sentencesOf(text);
  const pieces = sentences.length > 1 ? sentences : (text.match(/[^，]+，?/g) ?? []);
  const count = countOf(size, '句') ?? Math.ceil(pieces.length / 2);
  if (pieces.length <= count || isList(text)) return refuse(`${beginningOf(text)}已经很短，没有改`);
  const [end = ''] = /[。！？]$/.exec(text) ?? [];
  const result = pieces
    .slice(0, count)
    .join('')
    .replace(/[，；]$/, end);
  return { markdown: replacePart(markdown, longest, result), note: `把${beginningOf(text)}改短` };
}

function split({ markdown, passage }: Page, clause: string, count: number): PageEdit {
  const part = partNamed(markdown, passage, clause);
  const paragraph =
    part && !passage
      ? paragraphsIn(markdown, part)[0]
      : (part ?? paragraphsIn(markdown, { start: 0, end: markdown.length })[0]);
  const sentences = paragraph ? sentencesOf(textAt(markdown, paragraph)) : [];
  if (!paragraph || sentences.length < count)
    return refuse(`这一段只有 ${sentences.length} 句，分不成 ${count} 段`);
  const size = Math.ceil(sentences.length / count);
  const parts = Array.from({ length: count }, (_, index) =>
    sentences.slice(index * size, (index + 1) * size).join(''),
  );
  return {
    markdown: replacePart(markdown, paragraph, parts.filter(Boolean).join('\n\n')),
    note: `把${beginningOf(sentences.join(''))}分成 ${count} 段`,
  };
}

/** The entry of a list that a request quotes as a whole: "删掉深圳展厅". */
function entryNamed(markdown: string, clause: string): Part | undefined {
  const [, entryText = ''] = /(?:删掉|删除|去掉|移除)\s*(.+)$/.exec(clause) ?? [];
  return entriesIn(markdown, { start: 0, end: markdown.length }).find(
    (part) => textAt(markdown, part).replace(/^(?:[-*]|\d+\.) /, '') === entryText.trim(),
  );
}

/** The words that a request names, or the sentence or line with them: "关于交期的那句". Returns the reason if there are none. */
function partWithWords(markdown: string, clause: string): Part | string {
  const [, topic = '', unit = ''] =
    /(?:关于|有关|写着?|提到|删掉|删除|去掉|把)\s*([^，]+?)\s*(?:的|那|这|一)+\s*(段|句|条|行)/.exec(
      clause,
    ) ?? [];
  const words = quotedIn(clause) ?? topic.replace(/^(?:关于|有关)\s*/, '');
  if (!words) return '请说出要删的是第几段、第几条，或先选中它';
  const lines = [...markdown.matchAll(/^(?!#).+$/gm)].filter(([line]) => line.includes(words));
  const [match] = lines;
  if (!match) return `没有找到“${words}”，没有删`;
  if (lines.length > 1) return `有 ${lines.length} 处写到“${words}”，请说出要删的是第几段或第几条`;
  const [line] = match;
  let text = words;
  if (unit === '句') text = sentencesOf(line).find((sentence) => sentence.includes(words)) ?? words;
  else if (unit) text = line;
  const start = match.index + line.indexOf(text);
  const end = start + text.length;
  // Words at the end of a sentence take the comma before them with them.
  const hasComma = /[，、]$/.test(markdown.slice(0, start)) && !/^[\p{L}\p{N}]/u.test(markdown.slice(end));
  return { start: hasComma ? start - 1 : start, end };
}

function deletePart({ markdown, passage }: Page, clause: string): PageEdit {
  const part =
    partNamed(markdown, passage, clause) ?? entryNamed(markdown, clause) ?? partWithWords(markdown, clause);
  if (typeof part === 'string') return refuse(part);
  const removed = markdown.slice(part.start, part.end).replaceAll(/^(?:(?:#+|[-*]|\d+\.) |[，、])/gm, '');
  return { markdown: replacePart(markdown, part, ''), note: `删掉${beginningOf(removed)}` };
}

/** Words that stand for the same figure. */
const LABELS = [
  '交期|交货|货期',
  '起订量|起订|MOQ',
  '打样|出样',
  '员工|人数|团队',
  '产能|产量',
  '价格|单价|FOB',
];
const labelsFor = (label: string): string | undefined =>
  LABELS.find((words) => words.split('|').some((word) => label.includes(word)));
const FIGURE = String.raw`\d[\d,.]*(?:\s*[千万亿])?`;
/** A figure before or after its label: "交期 30 天", "300 件起订". */
function changeFigure({ markdown, passage }: Page, label: string, to: string): PageEdit {
  const [, figure = '', unitName = ''] = /([\d,.]+(?:\s*[千万亿])?)\s*(\p{L}*)/u.exec(to) ?? [];
  const unit = /^[人名位]$/.test(unitName) ? '[人名位]' : unitName;
  const labels = labelsFor(label) ?? label;
  const area = (passage && partNamed(markdown, passage, '')) || { start: 0, end: markdown.length };
  const text = markdown.slice(area.start, area.end);
  const match =
    new RegExp(`(?:${labels})[^\\n\\d。；，,、]{0,12}?(${FIGURE})(?=\\s*${unit})`, 'd').exec(text) ??
    new RegExp(`(${FIGURE})(?=\\s*${unit}\\s*(?:${labels}))`, 'd').exec(text);
  const [start = 0, end = 0] = match?.indices?.[1] ?? [];
  const old = text.slice(start, end);
  if (!old) return refuse(`没有找到${label}${unitName && `以“${unitName}”为单位`}的数字，没有改`);
  if (old === figure) return refuse(`${label}本来就是 ${old}`);
  // "2 万件", not "2 万 件".
  const blanks = /\D$/.test(figure) ? (/^\s*/.exec(text.slice(end))?.[0].length ?? 0) : 0;
  return {
    markdown: replacePart(markdown, { start: area.start + start, end: area.start + end + blanks }, figure),
    note: `${label}从 ${old} 改成 ${figure}`,
  };
}

function replace(page: Page, clause: string): PageEdit | undefined {
  const replacement = replacementIn(clause);
  if (!replacement) return undefined;
  const { markdown, passage } = page;
  const { from, to, isLiteral } = replacement;
  const paragraphs = isLiteral ? undefined : countOf(to, '段');
  if (paragraphs) return split(page, clause, paragraphs);
  if (!isLiteral && countOf(to, '句|条|个|项') && !/\d/.test(from) && !labelsFor(from))
    return shorten(page, clause, to);
  if (!isLiteral && isDescription(to)) return undefined;

  const named = partNamed(markdown, passage, clause.slice(0, clause.indexOf(to)));
  if (
    isLiteral &&
    named &&
    (!from || (passage && !passage.includes(from)) || /第.+[段条项点]|最后/.test(from))
  )
    return {
      markdown: replacePart(markdown, named, to),
      note: `把${beginningOf(textAt(markdown, named))}改成“${to}”`,
    };
  if (/\d/.test(to) && !/\d/.test(from)) return changeFigure(page, from, to);
  const area = (passage && named) || { start: 0, end: markdown.length };
  const { text, count } = replaceWords(markdown.slice(area.start, area.end), from, to);
  if (!count) return refuse(from ? `没有找到“${from}”，没有改` : '请说出要改的是哪几个字，或先选中它们');
  return {
    markdown: markdown.slice(0, area.start) + text + markdown.slice(area.end),
    note: `把“${from}”改成“${to}”${count > 1 ? `，共 ${count} 处` : ''}`,
  };
}

/** Adds a text after the selected passage, at the end of the named section or of the page. */
function insert({ markdown, passage }: Page, place: string, text: string): string {
  const part = passage ? partNamed(markdown, passage, '') : sectionNamed(markdown, place);
  const lineEnd = part && passage ? markdown.indexOf('\n\n', part.end) : part?.end;
  const at = lineEnd === undefined || lineEnd < 0 ? markdown.length : lineEnd;
  const before = markdown.slice(0, at).trimEnd();
  const isEntry = /条|项/.test(place) && isList(before.slice(before.lastIndexOf('\n') + 1));
  return `${`${before}${isEntry ? '\n- ' : '\n\n'}${text}\n\n${markdown.slice(at).trimStart()}`.trimEnd()}\n`;
}

/** The statement that a request adds: "加上我们有 18 条生产线". */
function addStatement(page: Page, clause: string): PageEdit | undefined {
  const [, text = ''] = /(?:加上|补上|补充|写上)\s*(.+)$/s.exec(clause) ?? [];
  if (!/\d/.test(text) || !/有|是|为|可以|支持/.test(text)) return undefined;
  return { markdown: insert(page, '', text), note: `加上${beginningOf(text)}` };
}

/** Adds what other pages say about the topics of a request. */
function addTopics(page: Page, clause: string): PageEdit | undefined {
  const topics = clause
    .replace(/^.*?(?:加|补|增|添)(?:上|充|加|入)?/, '')
    .replaceAll(
      /[一1]?(?:个|段|句|条|节|章|些|小节)|关于|有关|的?(?:具体)?(?:数字|内容|介绍|说明|信息|部分)|吧$/g,
      '',
    )
    .split(/[、和与及]/)
    .map((topic) => topic.replaceAll(/^的|的$|\s/g, ''))
    .filter((topic) => topic.length > 1);
  if (!topics.length) return undefined;
  const found = topics.map((topic) => ({ topic, source: page.findSource(topic) }));
  const additions = found.flatMap(({ topic, source }) =>
    source && !page.markdown.includes(source.text)
      ? /节|章|部分/.test(clause)
        ? `## ${topic}\n\n${source.text}`
        : source.text
      : [],
  );
  const note = found
    .map(({ topic, source }) =>
      !source
        ? `档案里没有写“${topic}”，请直接告诉我要写什么，例如“加一段：……”`
        : page.markdown.includes(source.text)
          ? `“${topic}”原来就写着`
          : `补上“${topic}”，内容来自「${source.title}」`,
    )
    .join('；');
  return additions.length ? { markdown: insert(page, clause, additions.join('\n\n')), note } : refuse(note);
}

function makePolite({ markdown }: Page): PageEdit {
  const { text, count } = replaceWords(markdown, '你', '您');
  return count
    ? { markdown: text, note: `把“你”改成“您”，共 ${count} 处` }
    : refuse('这一页没有可以改得更客气的称呼');
}

function editPart(page: Page, clause: string): PageEdit | undefined {
  const replaced = replace(page, clause);
  if (replaced) return replaced;
  if (/删|去掉|拿掉|移除/.test(clause)) return deletePart(page, clause);
  if (/短|精简|简洁|压|只留|保留/.test(clause)) return shorten(page, clause);
  if (/客气|礼貌/.test(clause)) return makePolite(page);
  return /加(?!\s*\d)|补|增|添/.test(clause)
    ? (addStatement(page, clause) ?? addTopics(page, clause))
    : undefined;
}

export interface Rewriting {
  markdown: string;
  /** What was done, or why not, for the user. */
  notes: string[];
  /** Parts of the request that the service cannot carry out. */
  unknown: string[];
}

/** Parts of a request that only select a special case (`turn-steps.ts`). */
const SIMULATED = /问我|只看看|失败|两页|漏一条|晚一点/;

/** The text that a request gives word for word: "在「交期」下面补一段：…". */
const GIVEN = /(?:^|[，,。；;\n])([^，,。；;\n：:]*(?:加|补|添|写)[^，,。；;\n：:]{0,12})[：:]\s*([\s\S]+)$/;

/** Facts about the company instead of a request: "我们主要做拉链，年产 3000 万条". */
const isStatement = (request: string): boolean =>
  /^(?:我们|我司|我厂|咱们|公司|本公司)/.test(request) &&
  !/[?？]|吗|改|换|删|去掉|加(?!工)|补|增|添|短|精简|保留|翻译|想|希望|帮/.test(request);

/** Carries out the parts of a request that the service knows, one after another. */
export function rewritePage(page: Page, request: string): Rewriting {
  const statement = request.trim();
  if (!page.passage && isStatement(statement)) {
    const text = /[。！!.]$/.test(statement) ? statement : `${statement}。`;
    return { markdown: insert(page, '', text), notes: [`加上${beginningOf(text)}`], unknown: [] };
  }
  const given = GIVEN.exec(request);
  const result: Rewriting = { markdown: page.markdown, notes: [], unknown: [] };
  const clauses = clausesOf(given ? request.slice(0, given.index) : request);
  for (const clause of clauses.filter((one) => !SIMULATED.test(one))) {
    const edit = editPart({ ...page, markdown: result.markdown }, clause);
    if (edit) result.notes.push(edit.note);
    else result.unknown.push(clause);
    result.markdown = edit?.markdown ?? result.markdown;
  }
  const [, place = '', text = ''] = given ?? [];
  if (text) {
    result.markdown = insert({ ...page, markdown: result.markdown }, place, quotedIn(text) ?? text.trim());
    result.notes.push(`加上${beginningOf(text)}`);
  }
  return result;
}
