import {
  beginningOf,
  isDescription,
  positionOf,
  quotedIn,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { escapeHtml } from '../../core/responses';
import type { Trade } from '../../trade/example';
import { isLatin } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { FACTS, type Fact } from './facts';
import {
  keepSentences,
  paragraphOf,
  readMail,
  sentencesOf,
  writeMail,
  type Paragraph,
} from './mail-paragraphs';
import { CLOSING_THANKS, OPENING_WISH } from './other-sentences';
import { fill } from './sentence';

export interface MailDraft {
  subject: string;
  /** HTML. */
  full_text: string;
}
/** What became of one part of a request: the changed mail, or why it stays as it is. */
export interface MailEdit {
  mail?: MailDraft;
  /** For the user, in Chinese. */
  notes: string[];
}
interface Context {
  trade: Trade;
  translate: (text: string) => string;
}

const refuse = (...notes: string[]): MailEdit => ({ notes });
const withBody = (mail: MailDraft, change: (body: Paragraph[]) => Paragraph[]): MailDraft => {
  const parts = readMail(mail.full_text);
  return { ...mail, full_text: writeMail({ ...parts, body: change(parts.body) }) };
};
const edited = (before: MailDraft, after: MailDraft, done: string, unchanged: string): MailEdit =>
  after.full_text === before.full_text && after.subject === before.subject
    ? refuse(unchanged)
    : { mail: after, notes: [done] };

/** Keeps the beginning and the last question; in a mail of two paragraphs, one sentence of each. */
function shorten(mail: MailDraft): MailEdit {
  const after = withBody(mail, (body) => {
    const [first, last] = [body[0], body.at(-1)];
    if (!first || !last) return body;
    if (body.length > 2) return [first, last];
    const [opening = ''] = sentencesOf(first);
    const end = sentencesOf(last);
    const closing = end.findLast((sentence) => sentence.endsWith('?')) ?? end[0] ?? '';
    if (first === last) return [sentencesOf(first).length > 2 ? paragraphOf(`${opening} ${closing}`) : first];
    return [first, last].map((paragraph, index) => {
      const sentence = index ? closing : opening;
      return sentence === paragraph.text ? paragraph : paragraphOf(sentence);
    });
  });
  return edited(mail, after, '改短了，只留下开头和结尾', '这封邮件已经很短，没有再删');
}

function askOneQuestion(mail: MailDraft): MailEdit {
  const questions = readMail(mail.full_text)
    .body.flatMap(sentencesOf)
    .filter((sentence) => sentence.endsWith('?'));
  const last = questions.at(-1);
  const after = withBody(mail, (body) =>
    keepSentences(body, (sentence) => sentence === last || !sentence.endsWith('?')),
  );
  return edited(mail, after, '只保留最后一个问题', `邮件里本来就${last ? '只有一个' : '没有'}问题，没有改`);
}

function makePolite(mail: MailDraft): MailEdit {
  const [wish, thanks] = [OPENING_WISH[0], CLOSING_THANKS[0]];
  const parts = readMail(mail.full_text);
  const greeting = parts.greeting.map((paragraph) =>
    /^(?:Hi|Hello) (?!there)/.test(paragraph.text)
      ? paragraphOf(paragraph.text.replace(/^(?:Hi|Hello)/, 'Dear'))
      : paragraph,
  );
  const isMissing = (sentence: string) => !mail.full_text.includes(sentence);
  const body = [
    ...(isMissing(wish) ? [paragraphOf(wish)] : []),
    ...parts.body,
    ...(isMissing(thanks) ? [paragraphOf(thanks)] : []),
  ];
  const after = { ...mail, full_text: writeMail({ ...parts, greeting, body }) };
  return edited(mail, after, '语气更客气：称呼用 Dear，加上问候和道谢', '称呼、问候和道谢都已经有了，没有改');
}

const textOf = ({ full_text }: MailDraft): string => {
  const { greeting, body, signature } = readMail(full_text);
  return [...greeting, ...body, ...signature].map(({ text }) => text).join('\n');
};
function addFacts(mail: MailDraft, facts: readonly Fact[], { trade }: Context): MailEdit {
  const text = textOf(mail).toLowerCase();
  const notes: string[] = [];
  const sentences = facts.flatMap(({ name, sentence, read }) => {
    const values = read(trade);
    if (!values) {
      notes.push(`没有写${name}：企业档案里找不到能写成英文的内容`);
      return [];
    }
    const written = fill(sentence[0], values);
    // Names and goods may also stand in another sentence.
    const isWritten = [
      written.slice(0, -1),
      ...Object.values(values).filter((value) => /^\D{3}/.test(value)),
    ].some((words) => text.includes(words.toLowerCase()));
    notes.push(isWritten ? `${name}原来就写着` : `加上${name}：${written}`);
    return isWritten ? [] : [written];
  });
  if (!sentences.length) return refuse(...notes);
  const addition = paragraphOf(sentences.join(' '));
  // The question stays at the end.
  return { mail: withBody(mail, (body) => [...body.slice(0, -1), addition, ...body.slice(-1)]), notes };
}

/** The text that a request names by its number, by quoted words or by facts; '' if the mail does not contain it. */
function textToDelete(
  body: readonly Paragraph[],
  clause: string,
  facts: readonly Fact[],
  { translate }: Context,
): string {
  const paragraphAt = positionOf(clause, '自然段|段');
  if (paragraphAt !== undefined) return body.at(paragraphAt)?.text ?? '';
  const sentences = body.flatMap(sentencesOf);
  const sentenceAt = positionOf(clause, '句');
  if (sentenceAt !== undefined) return sentences.at(sentenceAt) ?? '';
  const words = quotedIn(clause);
  const isMeant = (text: string) =>
    words ? text.includes(words) : facts.some((fact) => fact.words.test(text));
  return sentences.filter((sentence) => isMeant(sentence) || isMeant(translate(sentence))).join(' ');
}

function deletePart(mail: MailDraft, clause: string, facts: readonly Fact[], context: Context): MailEdit {
  const { body } = readMail(mail.full_text);
  const removed = textToDelete(body, clause, facts, context);
  if (!removed) return refuse(`没有找到要删的内容（称呼和署名不算段落，正文有 ${body.length} 段）`);
  if (removed.length >= body.flatMap(sentencesOf).join(' ').length)
    return refuse('删掉以后正文就空了，没有删');
  const paragraphAt = positionOf(clause, '自然段|段');
  const after = withBody(mail, (paragraphs) =>
    paragraphAt === undefined
      ? keepSentences(paragraphs, (sentence) => !removed.includes(sentence))
      : paragraphs.filter((_, index) => index !== (paragraphAt < 0 ? body.length - 1 : paragraphAt)),
  );
  return { mail: after, notes: [`删掉${beginningOf(removed)}`] };
}

/** Changes the text of paragraphs, and leaves their formatting. */
const replaceInHtml = (html: string, from: string, to: string): string =>
  html.replaceAll(/(?<=^|>)[^<]+/g, (text) => replaceWords(text, escapeHtml(from), escapeHtml(to)).text);

/** "42" for "6 周", "20,000" for "2 万". */
const figureIn = (words: string): string | undefined => {
  const [, figures, unit = ''] = /(\d[\d,.–-]*)\s*(千|万|周|星期|个月)?/.exec(words) ?? [];
  const factor = { 千: 1000, 万: 10_000, 周: 7, 星期: 7, 个月: 30 }[unit];
  if (!factor) return figures;
  return figures?.replaceAll(/[\d,.]+/g, (figure) =>
    (Number(figure.replaceAll(',', '')) * factor).toLocaleString('en-US'),
  );
};

/** The figure of a fact in the mail: "30" in "Mass production takes 30 days". An amount also takes the new unit. */
function changeFigure(mail: MailDraft, fact: Fact, to: string): MailEdit {
  const hasUnit = fact.sentence[0].includes('{amount}') && /[^\d\s千万亿]$/.test(to);
  const figure = hasUnit ? amountInEnglish(to) : figureIn(to);
  const [start = '', end = ''] = fact.sentence[0].replace(/\.$/, '').split(/\{\w+\}/);
  const slot = hasUnit ? String.raw`[\d,.]+ [^\s.<]+|one \d+-foot container` : String.raw`\d[\d,.–-]*`;
  const pattern = new RegExp(`(${start})(${slot})(?=.*${end.split(' ').at(-1) ?? ''})`, 'i');
  const old = figure && pattern.exec(mail.full_text)?.[2];
  if (!figure || !old) return refuse(`邮件里没有找到${fact.name}的数字，没有改`);
  const full_text = mail.full_text.replace(pattern, (_, before: string) => `${before}${figure}`);
  return edited(
    mail,
    { ...mail, full_text },
    `${fact.name}从 ${old} 改成 ${figure}`,
    `${fact.name}本来就是 ${old}`,
  );
}

function replace(mail: MailDraft, clause: string): MailEdit | undefined {
  const replacement = replacementIn(clause);
  if (!replacement) return undefined;
  const { from, to, isLiteral } = replacement;
  const fact = FACTS.find(({ words }) => words.test(from));
  if (fact && /\d/.test(to) && !/\d/.test(from)) return changeFigure(mail, fact, to);
  // Amounts are written in English.
  const figures = [from, to].map((words) => /^(\d[\d,.–-]*)\s*\p{sc=Han}*$/u.exec(words)?.[1]);
  const [old = from, next = to] = figures[0] && figures[1] ? figures : [];
  if (!isLiteral && (isDescription(to) || !isLatin(next))) return undefined;
  const done = (what: string) => `${what}改成“${next}”`;
  if (/主题|标题/.test(from))
    return edited(mail, { ...mail, subject: next }, done('主题'), '主题本来就是这样');
  const parts = readMail(mail.full_text);
  const position = positionOf(from, '自然段|段');
  if (position !== undefined) {
    const paragraph = parts.body.at(position);
    if (!paragraph) return refuse(`正文只有 ${parts.body.length} 段，没有改`);
    const body = parts.body.with(position, paragraphOf(next));
    return {
      mail: { ...mail, full_text: writeMail({ ...parts, body }) },
      notes: [done(beginningOf(paragraph.text))],
    };
  }
  if (/称呼/.test(from)) {
    const word = /^\w+/.exec(parts.greeting[0]?.text ?? '')?.[0] ?? 'Hi';
    const greeting = [paragraphOf(/^(?:Hi|Hello|Dear)\b/.test(next) ? next : `${word} ${next},`)];
    return { mail: { ...mail, full_text: writeMail({ ...parts, greeting }) }, notes: [done('称呼')] };
  }
  if (/署名|落款|签名/.test(from)) {
    const [closing = 'Best regards,'] = parts.signature[0]?.text.split('\n') ?? [];
    const signature = [paragraphOf(`${closing}\n${next}`)];
    return { mail: { ...mail, full_text: writeMail({ ...parts, signature }) }, notes: [done('署名')] };
  }
  const after = {
    subject: replaceWords(mail.subject, old, next).text,
    full_text: replaceInHtml(mail.full_text, old, next),
  };
  return edited(mail, after, done(`“${old}”`), `邮件里没有找到“${old}”，没有改`);
}

/** Adds a sentence that the user has written. */
function addSentence(mail: MailDraft, clause: string): MailEdit | undefined {
  const [, words = ''] = /(?:加|补|写)[^：:]{0,8}[：:]\s*(.+)$/s.exec(clause) ?? [];
  const sentence = quotedIn(words || (/加|补|写上/.test(clause) ? clause : '')) ?? words;
  if (!sentence) return undefined;
  if (!isLatin(sentence)) return refuse('我不会把中文写成英文，请直接给出要加的英文句子');
  const after = withBody(mail, (body) => [...body.slice(0, -1), paragraphOf(sentence), ...body.slice(-1)]);
  return { mail: after, notes: [`加上${beginningOf(sentence)}`] };
}

/** Carries out one part of a request; undefined when it is none of those that the service knows. */
export function editMail(mail: MailDraft, clause: string, context: Context): MailEdit | undefined {
  const facts = FACTS.filter(({ words }) => words.test(clause));
  const replaced = replace(mail, clause);
  if (replaced) return replaced;
  if (/删|去掉|拿掉|不要提|不提|别提/.test(clause)) return deletePart(mail, clause, facts, context);
  if (/短|精简|简洁|压缩|字少/.test(clause)) return shorten(mail);
  if (/客气|礼貌|正式|委婉/.test(clause)) return makePolite(mail);
  if (/(?:只|一个).*问题|只问一/.test(clause)) return askOneQuestion(mail);
  return addSentence(mail, clause) ?? (facts.length ? addFacts(mail, facts, context) : undefined);
}
