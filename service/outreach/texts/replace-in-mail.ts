import {
  beginningOf,
  englishIn,
  isDescription,
  quotedIn,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { escapeHtml } from '../../core/responses';
import { claimInEnglish } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { isLatin } from '../../trade/goods';
import { FIRM } from '../../trade/statements';
import { FACTS, sameAs, statedIn, type Fact } from './facts';
import { bodyOf, edited, refuse, replaceSentences } from './mail-edit';
import type { EditContext, Mail, MailEdit } from './mail-edit';
import { paragraphOf, partNamedIn, readMail, writeMail } from './mail-paragraphs';
import { fill } from './sentence';

const FIGURE = /\d[\d,.–-]*/;
/** Changes the sentence of a fact: "交期改成 6 周". */
function changeFact(
  mail: Mail,
  { name, sentence, read }: Fact,
  to: string,
  trade: Trade,
): MailEdit | undefined {
  const old = bodyOf(mail).find(sameAs(sentence[0]));
  const [figure] = FIGURE.exec(to) ?? [];
  if (!old || !figure) return undefined;
  const inDays = to.replace(/(\d+)\s*(?:周|个?星期)/, (_, weeks: string) => `${Number(weeks) * 7}天`);
  const values = read(statedIn(`${name}${inDays}`, trade));
  // A price keeps its delivery term.
  const price = values?.['price'];
  const text = values && !price ? fill(sentence[0], values) : old.replace(FIGURE, price ?? figure);
  return edited(mail, replaceSentences(mail, [old], text), `${name}改成：${text}`);
}

/** "别提", "不要问". */
const UNWANTED = '(?:别|不要?|不用)再?(?:[写提说放问讲用]|出现)';
/** Words around the topic in "把关于认证的那句删掉". */
const AROUND_TOPIC = new RegExp(
  `第.{1,3}[句段]|最后|[这那]种|开头|[结末]尾|正文|关于|有关|提到|(?:的|那|这)*一?[句段]话?|的?(?:内容|部分|信息)|删[掉除]?|[去拿]掉|${UNWANTED}?|换个?(?:说法|掉)?|重写|里面?|[把先再也都了吧]`,
  'g',
);

/** The sentences that a request names by their place, by quoted words, or by what they are about. */
export function sentencesMeant(request: string, mail: Mail, { translate }: EditContext): string[] {
  const named = partNamedIn(request, mail.body);
  if (named && !new RegExp(UNWANTED).test(request)) return named;
  const quoted = quotedIn(request);
  const topic = quoted ?? request.replaceAll(AROUND_TOPIC, '').replace('报价', '价格').trim();
  const facts = quoted ? [] : FACTS.filter(({ words }) => words.test(request));
  const isMeant = (text: string) =>
    (topic.length > 1 && text.includes(topic)) || facts.some(({ words }) => words.test(text));
  return (named ?? bodyOf(mail)).filter((sentence) => isMeant(sentence) || isMeant(translate(sentence)));
}

/** Signs with a name, or adds a line. A company's name replaces only the one before it. */
export function sign(mail: Mail, name: string, isAdded: boolean): MailEdit {
  const lines = mail.signature.flatMap(({ text }) => text.split('\n')).filter((line) => line !== name);
  const closing = lines.find((line) => /,$|regards$/i.test(line)) ?? 'Best regards,';
  const isFirm = FIRM.test(name);
  const isKept = (line: string) => (isFirm ? !FIRM.test(line) : isAdded || FIRM.test(line));
  const kept = lines.filter((line) => line !== closing && isKept(line));
  const names = isFirm || isAdded ? [...kept, name] : [name, ...kept];
  const signature = [paragraphOf([closing, ...names].join('\n'))];
  return edited(mail, { ...mail, signature }, `署名改成“${names.join('，')}”`);
}

/** Replaces a whole part: subject, sentence, paragraph, greeting or signature. Undefined if `name` names none. */
function replacePart(mail: Mail, name: string, text: string, context: EditContext): MailEdit | undefined {
  if (/主题|标题|题目/.test(name)) return edited(mail, { ...mail, subject: text }, `主题改成“${text}”`);
  if (/署名|落款|签名|公司名/.test(name)) return sign(mail, text, name === '公司名');
  if (/称呼|收件人|联系人|抬头|^(?:客户|对方|买家)/.test(name)) {
    const old = mail.greeting[0]?.text ?? 'Hi there,';
    // A recipient is greeted by his first name.
    const person = /[人户家方]/.test(name) ? text.replace(/^(\p{Lu}\p{Ll}+) \p{Lu}\p{Ll}+$/u, '$1') : text;
    const [, word, rest] = /^(Hi|Hello|Dear)\b(.*)$/.exec(text) ?? [];
    const greeting = !word ? old.replace(/ .*/, ` ${person}`) : rest ? text : old.replace(/^\w+/, word);
    const polite = greeting.replace(/^Dear there/, 'Dear Sir or Madam').replace(/[^,]$/, '$&,');
    const after = { ...mail, greeting: [paragraphOf(polite)] };
    return edited(mail, after, `称呼改成“${text}”`);
  }
  if (!/[句段]|开头|结尾/.test(name)) return undefined;
  const old = sentencesMeant(name, mail, context);
  if (!old.length) return refuse(`没有找到${name}（正文有 ${mail.body.length} 段），没有改`);
  const sentence = /[\w] [\w ]*\w$/.test(text) ? `${text}.` : text;
  return edited(
    mail,
    replaceSentences(mail, old, sentence),
    `${beginningOf(old.join(' '))}改成“${sentence}”`,
  );
}

/** Replaces words, and leaves the formatting. */
function replaceText(mail: Mail, from: string, to: string): MailEdit {
  const change = (text: string) => replaceWords(text, escapeHtml(from), escapeHtml(to)).text;
  const html = writeMail(mail).replaceAll(/(?<=^|>)[^<]+/g, change);
  const after = { ...readMail(html), subject: replaceWords(mail.subject, from, to).text };
  return edited(mail, after, `“${from}”改成“${to}”`, `邮件里没有找到“${from}”，没有改`);
}

/** "称呼不要用 Hi，用 Dear", "署名写 Lily Chen". */
const NEW_TEXT =
  /(主题|标题|题目|称呼|抬头|收件人|联系人|署名|落款|签名|公司名).*?(?<![别不要])(?:写成?|用|是|叫)[：:\s]*([^\p{sc=Han}]+)$/u;

/** Replaces a figure, a part or words. Undefined if the request asks for something else. */
export function replaceInMail(mail: Mail, clause: string, context: EditContext): MailEdit | undefined {
  const [, part = '', name = ''] = NEW_TEXT.exec(clause) ?? [];
  if (name) return replacePart(mail, part, quotedIn(name) ?? name.trim(), context);
  const replacement = replacementIn(clause);
  if (!replacement) return undefined;
  const { from, to, isLiteral } = replacement;
  // Units are left out, because the mail has them in English.
  const figures = [from, to].map((words) => /^(\d[\d,.–-]*)\s*\p{sc=Han}*$/u.exec(words)?.[1]);
  if (figures[0] && figures[1]) return replaceText(mail, figures[0], figures[1]);
  const fact = FACTS.find(({ words }) => words.test(from));
  if (fact && /\d/.test(to) && !/^[^\p{sc=Han}]*\d/u.test(from) && !englishIn(to))
    return changeFact(mail, fact, to, context.trade);
  if (!isLiteral && isDescription(to.replace(/的$/, ''))) return undefined;
  const text = isLatin(to) ? to : claimInEnglish(to, context.trade);
  if (!text) return undefined;
  // "主题里的 towels" names the word, not the subject.
  const words = isLatin(from) ? from : /[A-Za-z][^\p{sc=Han}]*$/u.exec(from)?.[0];
  return words
    ? replaceText(mail, words, text)
    : (replacePart(mail, from, text, context) ?? replaceText(mail, from, text));
}
