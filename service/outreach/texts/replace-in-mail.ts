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
import { isLatin } from '../../trade/goods';
import { FIRM } from '../../trade/statements';
import { FACTS, sameAs, statedIn, type Fact } from './facts';
import {
  bodyOf,
  edited,
  refuse,
  replaceSentences,
  type EditContext,
  type Mail,
  type MailEdit,
} from './mail-edit';
import { paragraphOf, partNamedIn, readMail, writeMail } from './mail-paragraphs';
import { fill } from './sentence';

const FIGURE = /\d[\d,.–-]*/;
/** Changes the sentence of a fact: "交期改成 6 周". */
function changeFact(
  mail: Mail,
  { name, sentence, read }: Fact,
  to: string,
  { trade }: EditContext,
): MailEdit {
  const old = bodyOf(mail).find(sameAs(sentence[0]));
  const [figure] = FIGURE.exec(to) ?? [];
  if (!old || !figure) return refuse(`邮件里没有写${name}。要写进去，请说“加上${name}${to}”`);
  const inDays = to.replace(/(\d+)\s*(?:周|个?星期)/, (_, weeks: string) => `${Number(weeks) * 7}天`);
  const values = read(statedIn(`${name}${inDays}`, trade));
  const text = values ? fill(sentence[0], values) : old.replace(FIGURE, figure);
  return edited(mail, replaceSentences(mail, [old], text), `${name}改成：${text}`);
}

/** Words around the topic in "把关于认证的那句删掉". */
const AROUND_TOPIC =
  /关于|有关|提到|(?:的|那|这)*一?[句段]话?|的?(?:内容|部分|信息)|删[掉除]?|[去拿]掉|(?:别|不要?|不用)再?(?:[写提说放]|出现)?|[把先再也都了吧]/g;

/** The sentences that a request names by their place, by quoted words, or by what they are about. */
export function sentencesMeant(request: string, mail: Mail, { translate }: EditContext): string[] {
  const quoted = quotedIn(request);
  const topic = quoted ?? request.replaceAll(AROUND_TOPIC, '').trim();
  const facts = quoted ? [] : FACTS.filter(({ words }) => words.test(request));
  const isMeant = (text: string) =>
    (topic.length > 1 && text.includes(topic)) || facts.some(({ words }) => words.test(text));
  const named = partNamedIn(request, mail.body);
  return named ?? bodyOf(mail).filter((sentence) => isMeant(sentence) || isMeant(translate(sentence)));
}

/** Signs with a name, or adds a line. A company's name replaces only the one before it. */
export function sign(mail: Mail, text: string, isAdded: boolean): MailEdit {
  const lines = mail.signature.flatMap((paragraph) => paragraph.text.split('\n'));
  const isFirm = FIRM.test(text);
  const names = lines.filter(
    (line) =>
      !line.endsWith(',') && line !== text && (isFirm ? !FIRM.test(line) : isAdded || FIRM.test(line)),
  );
  const signed = [
    lines.find((line) => line.endsWith(',')) ?? 'Best regards,',
    ...(isFirm || isAdded ? [...names, text] : [text, ...names]),
  ];
  return edited(
    mail,
    { ...mail, signature: [paragraphOf(signed.join('\n'))] },
    `署名改成“${signed.slice(1).join('，')}”`,
  );
}

/** Replaces a whole part: subject, sentence, paragraph, greeting or signature. Undefined if `name` names none. */
function replacePart(mail: Mail, name: string, text: string, context: EditContext): MailEdit | undefined {
  if (/主题|标题/.test(name)) return edited(mail, { ...mail, subject: text }, `主题改成“${text}”`);
  if (/署名|落款|签名|公司名/.test(name)) return sign(mail, text, name === '公司名');
  if (/称呼|收件人|联系人|抬头/.test(name)) {
    const old = mail.greeting[0]?.text ?? 'Hi there,';
    // A recipient is greeted by his first name.
    const person = /人/.test(name) ? text.replace(/^(\p{Lu}\p{Ll}+) \p{Lu}\p{Ll}+$/u, '$1') : text;
    const [, word, rest] = /^(Hi|Hello|Dear)\b(.*)$/.exec(text) ?? [];
    const greeting = !word ? old.replace(/ .*/, ` ${person}`) : rest ? text : old.replace(/^\w+/, word);
    return edited(
      mail,
      { ...mail, greeting: [paragraphOf(greeting.replace(/[^,]$/, '$&,'))] },
      `称呼改成“${text}”`,
    );
  }
  if (!/[句段]|开头|结尾/.test(name)) return undefined;
  const old = sentencesMeant(name, mail, context);
  if (!old.length) return refuse(`没有找到${name}（正文有 ${mail.body.length} 段），没有改`);
  return edited(mail, replaceSentences(mail, old, text), `${beginningOf(old.join(' '))}改成“${text}”`);
}

/** Replaces words, and leaves the formatting. */
function replaceText(mail: Mail, from: string, to: string): MailEdit {
  const html = writeMail(mail).replaceAll(
    /(?<=^|>)[^<]+/g,
    (text) => replaceWords(text, escapeHtml(from), escapeHtml(to)).text,
  );
  const after = { ...readMail(html), subject: replaceWords(mail.subject, from, to).text };
  return edited(mail, after, `“${from}”改成“${to}”`, `邮件里没有找到“${from}”，没有改`);
}

/** "称呼不要用 Hi，用 Dear", "署名写 Lily Chen". */
const NEW_TEXT =
  /(主题|标题|称呼|抬头|收件人|联系人|署名|落款|签名|公司名).*?(?<![别不要])(?:写成?|用|是|叫)[：:\s]*([^\p{sc=Han}]+)$/u;

/** Replaces a figure, a part or words. Undefined if the request asks for something else. */
export function replaceInMail(mail: Mail, clause: string, context: EditContext): MailEdit | undefined {
  const [, part = '', name = ''] = NEW_TEXT.exec(clause) ?? [];
  if (name) return replacePart(mail, part, quotedIn(name) ?? name.trim(), context);
  const replacement = replacementIn(clause);
  if (!replacement) return undefined;
  const { from, to, isLiteral } = replacement;
  const fact = FACTS.find(({ words }) => words.test(from));
  if (fact && /\d/.test(to) && !/\d/.test(from) && !englishIn(to)) return changeFact(mail, fact, to, context);
  // Units are left out, because the mail has them in English.
  const figures = [from, to].map((words) => /^(\d[\d,.–-]*)\s*\p{sc=Han}*$/u.exec(words)?.[1]);
  if (figures[0] && figures[1]) return replaceText(mail, figures[0], figures[1]);
  if (!isLiteral && isDescription(to)) return undefined;
  const text = isLatin(to) ? to : claimInEnglish(to, context.trade);
  if (!text) return undefined;
  // "主题里的 towels" names the word, not the subject.
  const words = /[A-Za-z][^\p{sc=Han}]*$/u.exec(from)?.[0];
  return words
    ? replaceText(mail, words, text)
    : (replacePart(mail, from, text, context) ?? replaceText(mail, from, text));
}
