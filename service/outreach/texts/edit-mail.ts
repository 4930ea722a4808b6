import { beginningOf, clausesOf, positionOf, quotedIn } from '../../edit-requests/read-request';
import { claimInEnglish } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { englishName, isLatin } from '../../trade/goods';
import { FIRM } from '../../trade/statements';
import { companyInEnglish, FACTS, sameAs, type Fact } from './facts';
import { edited, refuse, withBody, type MailDraft, type MailEdit } from './mail-edit';
import {
  keepSentences,
  paragraphOf,
  readMail,
  sentencesOf,
  writeMail,
  type Paragraph,
} from './mail-paragraphs';
import { CLOSING_THANKS, OPENING_WISH } from './other-sentences';
import { replaceInMail } from './replace-in-mail';
import { fill } from './sentence';

interface Context {
  trade: Trade;
  /** What the user has asked the chat's mails to say. */
  wishes?: string | undefined;
  translate: (text: string) => string;
}

/** Keeps the beginning, the last question and what the user has asked for; in a mail of two paragraphs, one more sentence of each. */
function shorten(mail: MailDraft, { trade, wishes = '' }: Context): MailEdit {
  const wished = clausesOf(wishes).map((clause) => claimInEnglish(clause, trade));
  const goods = englishName(trade.goods[0], trade.englishNames);
  const isWished = (sentence: string) =>
    /USD \d/.test(sentence) ||
    wishes.includes(sentence) ||
    wished.includes(sentence.replace(/^They /, `Our ${goods} `)) ||
    FACTS.some((fact) => fact.words.test(wishes) && sameAs(fact.sentence[0])(sentence));
  const after = withBody(mail, (body) => {
    const [first, last] = [body[0], body.at(-1)];
    if (!first || !last) return body;
    if (body.length > 2) return [first, ...keepSentences(body.slice(1, -1), isWished), last];
    const [opening = ''] = sentencesOf(first);
    const end = sentencesOf(last);
    const closing = end.findLast((sentence) => sentence.endsWith('?')) ?? end[0] ?? '';
    if (first === last && sentencesOf(first).length < 3) return body;
    return keepSentences(body, (one) => one === opening || one === closing || isWished(one));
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
/** Adds sentences before the closing question. Each replaces the one that says the same with other values. */
function addSentences(
  mail: MailDraft,
  sentences: readonly { text: string; isSame: (other: string) => boolean }[],
): MailDraft {
  let changed = mail;
  const added: string[] = [];
  for (const { text, isSame } of sentences) {
    const other = readMail(changed.full_text).body.flatMap(sentencesOf).find(isSame);
    if (!other) added.push(text);
    else if (other !== text)
      changed = withBody(changed, (body) =>
        body.map((old) => (old.text.includes(other) ? paragraphOf(old.text.replace(other, text)) : old)),
      );
  }
  if (!added.length) return changed;
  return withBody(changed, (body) => {
    const before = body.length > 2 ? body.at(-2)! : undefined;
    const isPlain = before !== undefined && !/<(?!\/?(?:p|br)\b)/.test(before.html);
    const text = [...(isPlain ? [before.text] : []), ...added].join(' ');
    return [...body.slice(0, isPlain ? -2 : -1), paragraphOf(text), ...body.slice(-1)];
  });
}

function addFacts(mail: MailDraft, facts: readonly Fact[], { trade }: Context): MailEdit {
  const text = textOf(mail).toLowerCase();
  const notes: string[] = [];
  const sentences = facts.flatMap(({ name, sentence: [template], read }) => {
    const values = read(trade);
    if (!values) {
      const example = { days: ' 30 天', amount: ' 300 件', price: ' 12 美元' }[
        /\{(\w+)\}/.exec(template)?.[1] ?? ''
      ];
      notes.push(
        `没有写${name}：企业档案里找不到能写成英文的内容${example ? `。可以直接说，例如“加上${name}${example}”` : ''}`,
      );
      return [];
    }
    const written = fill(template, values);
    // Names and goods may also stand in another sentence.
    const isWritten = [
      written.slice(0, -1),
      ...Object.values(values).filter((value) => /^\D{3}/.test(value)),
    ].some((words) => text.includes(words.toLowerCase()));
    notes.push(isWritten ? `${name}原来就写着` : `加上${name}：${written}`);
    return isWritten ? [] : [{ text: written, isSame: sameAs(template) }];
  });
  return sentences.length ? { mail: addSentences(mail, sentences), notes } : refuse(...notes);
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
  const words = quotedIn(clause) ?? /[A-Za-z][\w &-]*\w/.exec(clause)?.[0];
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

/** Adds a line to the signature: the words of the request, else the company's name. */
function addToSignature(mail: MailDraft, clause: string, { trade }: Context): MailEdit {
  const words = quotedIn(clause) ?? /[A-Z\d+][^\p{sc=Han}]{3,}$/u.exec(clause)?.[0].trim();
  const line = words ?? (/公司/.test(clause) ? companyInEnglish(trade) : '');
  if (!line)
    return refuse('还不知道署名里要加的英文。直接写出来就行，例如“署名下面加上 Bright Harbor Co., Ltd.”');
  const { signature, ...parts } = readMail(mail.full_text);
  const text = signature.map((one) => one.text).join('\n') || 'Best regards,';
  // A company's name replaces the one before it.
  const kept = text.split('\n').filter((one) => !(FIRM.test(line) && FIRM.test(one)));
  const full_text = writeMail({ ...parts, signature: [paragraphOf([...kept, line].join('\n'))] });
  const after = text.includes(line) ? mail : { ...mail, full_text };
  return edited(mail, after, `署名下面加上 ${line}`, `署名里原来就写着 ${line}`);
}

const withoutFigures = (sentence: string): string => sentence.replaceAll(/\d[\d.,–]*/g, '#');

/** Adds a sentence that the user has written, or what he says in Chinese. Undefined if there is no English for it. */
function addSentence(mail: MailDraft, clause: string, { trade }: Context): MailEdit | undefined {
  const words = quotedIn(clause) ?? /(?:加|补|写)[^：:]{0,8}[：:]\s*(.+)$/s.exec(clause)?.[1] ?? clause;
  const isSentence = words !== clause || /[.?!]$/.test(clause);
  const text = isLatin(words) ? isSentence && words : claimInEnglish(words, trade);
  if (!text) return undefined;
  const isSame = (other: string) => withoutFigures(other) === withoutFigures(text);
  const after = addSentences(mail, [{ text, isSame }]);
  return edited(mail, after, `加上${beginningOf(text)}`, `${beginningOf(text)}原来就写着`);
}

const SUBJECTS = ['Two questions about {goods}', '{goods} for your next order', 'Samples of {goods}'];
/** Takes the next subject, for "换个标题". */
function changeSubject(mail: MailDraft, { trade }: Context): MailEdit {
  const goods = englishName(trade.goods[0], trade.englishNames);
  const subjects = SUBJECTS.map((subject) =>
    fill(subject, { goods }).replace(/^./, (first) => first.toUpperCase()),
  );
  const subject = subjects[(subjects.indexOf(mail.subject) + 1) % subjects.length]!;
  return { mail: { ...mail, subject }, notes: [`标题换成 ${subject}`] };
}

/** Carries out one part of a request; undefined when it is none of those that the service knows. */
function editMail(mail: MailDraft, clause: string, context: Context): MailEdit | undefined {
  const facts = FACTS.filter(({ words }) => words.test(clause));
  const replaced = replaceInMail(mail, clause);
  if (replaced) return replaced;
  if (/标题|主题/.test(clause)) return changeSubject(mail, context);
  if (/删|去掉|拿掉|(?:别|不要?|不用)再?(?:[写提说放]|出现)(?!.?[太那这得])/.test(clause))
    return deletePart(mail, clause, facts, context);
  if (/短|精简|简洁|压缩|字少|太长/.test(clause)) return shorten(mail, context);
  if (/客气|礼貌|正式|委婉|[太别].{0,3}硬|生硬|像机器|机器[写翻人]|软一点|柔和|自然/.test(clause))
    return makePolite(mail);
  if (/(?:只|一个).*问题|只问一/.test(clause)) return askOneQuestion(mail);
  if (/署名|落款|签名/.test(clause)) return addToSignature(mail, clause, context);
  const added = addSentence(mail, clause, context);
  if (added) return added;
  if (facts.length) return addFacts(mail, facts, context);
  return /加|补|写|提/.test(clause)
    ? refuse(`“${clause}”我还不会用英文写，没有加。请直接给出英文句子`)
    : undefined;
}

/** Carries out the parts of a request one after another. `unknown` are those that the service cannot carry out. */
export function editMailBy(draft: MailDraft, clauses: readonly string[], context: Context) {
  const [notes, unknown]: [string[], string[]] = [[], []];
  let mail = draft;
  for (const clause of clauses) {
    const edit = editMail(mail, clause, context);
    if (edit) notes.push(...edit.notes);
    else unknown.push(clause);
    mail = edit?.mail ?? mail;
  }
  return { mail, notes, unknown };
}
