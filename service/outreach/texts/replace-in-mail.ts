import {
  beginningOf,
  isDescription,
  positionOf,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { escapeHtml } from '../../core/responses';
import { isLatin } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { FIRM } from '../../trade/statements';
import { FACTS, type Fact } from './facts';
import { edited, refuse, type MailDraft, type MailEdit } from './mail-edit';
import { paragraphOf, readMail, sentencesOf, writeMail, type MailParts } from './mail-paragraphs';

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
  const lastWord = end.split(' ').at(-1) ?? '';
  const pattern = new RegExp(`(?<=${start})(?:${slot})(?=.*${lastWord})`, 'i');
  const old = pattern.exec(mail.full_text)?.[0];
  if (!figure || !old) return refuse(`邮件里没有找到${fact.name}的数字，没有改`);
  const full_text = mail.full_text.replace(pattern, () => figure);
  return edited(
    mail,
    { ...mail, full_text },
    `${fact.name}从 ${old} 改成 ${figure}`,
    `${fact.name}本来就是 ${old}`,
  );
}

const replaced = (what: string, text: string): string => `${what}改成“${text}”`;

/** Replaces a whole part: subject, paragraph, greeting or signature. Undefined if `name` names none. */
function replacePart(mail: MailDraft, name: string, text: string): MailEdit | undefined {
  if (/主题|标题/.test(name))
    return edited(mail, { ...mail, subject: text }, replaced('主题', text), '主题本来就是这样');
  const parts = readMail(mail.full_text);
  const change = (changed: Partial<MailParts>, what: string, words = text): MailEdit => ({
    mail: { ...mail, full_text: writeMail({ ...parts, ...changed }) },
    notes: [replaced(what, words)],
  });
  const position = positionOf(name, '自然段|段');
  if (position !== undefined) {
    const paragraph = parts.body.at(position);
    if (!paragraph) return refuse(`正文只有 ${parts.body.length} 段，没有改`);
    return change({ body: parts.body.with(position, paragraphOf(text)) }, beginningOf(paragraph.text));
  }
  if (/称呼|收件人|联系人|抬头/.test(name)) {
    const before = parts.greeting[0]?.text ?? 'Hi there,';
    const [word = 'Hi'] = before.split(' ');
    // A recipient is greeted by his first name.
    const person = /人/.test(name) ? text.replace(/^(\p{Lu}\p{Ll}+) \p{Lu}\p{Ll}+$/u, '$1') : text;
    const greeting = /^(?:Hi|Hello|Dear)$/.test(text)
      ? before.replace(word, text).replace('Dear there', 'Dear Sir or Madam')
      : /^(?:Hi|Hello|Dear)\b/.test(text)
        ? text.replace(/(?<!,)$/, ',')
        : `${word} ${person},`;
    return change({ greeting: [paragraphOf(greeting)] }, '称呼', person);
  }
  if (/署名|落款|签名/.test(name)) {
    const [closing = 'Best regards,', , ...more] = parts.signature[0]?.text.split('\n') ?? [];
    const company = more.filter((line) => FIRM.test(line) && !FIRM.test(text));
    return change({ signature: [paragraphOf([closing, text, ...company].join('\n'))] }, '署名');
  }
  return undefined;
}

function replaceText(mail: MailDraft, from: string, to: string): MailEdit {
  const after = {
    subject: replaceWords(mail.subject, from, to).text,
    full_text: replaceInHtml(mail.full_text, from, to),
  };
  return edited(mail, after, replaced(`“${from}”`, to), `邮件里没有找到“${from}”，没有改`);
}

/** Replaces a figure, a part or words. Undefined if the request asks for something else. */
export function replaceInMail(mail: MailDraft, clause: string): MailEdit | undefined {
  const [, part = '', name = ''] =
    /(署名|落款|签名|收件人|联系人|抬头|称呼)\s*(?:应该)?(?:写成?|用|是|叫)\s*(.+)$/.exec(clause) ?? [];
  if (isLatin(name)) return replacePart(mail, part, name);
  const replacement = replacementIn(clause);
  if (!replacement) return undefined;
  const { from, to, isLiteral } = replacement;
  const fact = FACTS.find(({ words }) => words.test(from));
  if (fact && /\d/.test(to) && !/\d/.test(from)) return changeFigure(mail, fact, to);
  // Units are left out, because the mail has them in English.
  const figures = [from, to].map((words) => /^(\d[\d,.–-]*)\s*\p{sc=Han}*$/u.exec(words)?.[1]);
  const [old = from, next = to] = figures[0] && figures[1] ? figures : [];
  if (!isLiteral && (isDescription(to) || !isLatin(next))) return undefined;
  const sentenceAt = /开头/.test(from) ? 0 : positionOf(from, '句');
  const sentences = readMail(mail.full_text).body.flatMap(sentencesOf);
  const sentence = sentenceAt === undefined ? old : (sentences.at(sentenceAt) ?? old);
  return replacePart(mail, from, next) ?? replaceText(mail, sentence, next);
}
