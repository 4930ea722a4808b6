import { patternOf } from '../../edit-requests/patterns';
import {
  beginningOf,
  englishIn,
  isDescription,
  quotedIn,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { escapeHtml } from '../../core';
import { QUESTION_NAMES } from './buyer-questions';
import { claimInEnglish } from '../../trade/claims';
import { isLatin } from '../../trade/goods';
import { FACTS } from './facts';
import { changeSentences, edited, refuse, replaceSentences } from './mail-edit';
import type { EditContext, Mail, MailEdit } from './mail-edit';
import { paragraphOf, readMail, writeMail } from './mail-paragraphs';
import { findSentences } from './find-sentences';
import { amountInEnglish } from '../../trade/sentences';
import { sentenceOf } from '../../trade/typed-english';

/** Replaces a whole part: subject, sentence, paragraph, greeting or signature. */
function replacePart(mail: Mail, name: string, text: string, context: EditContext): MailEdit {
  if (/主题|标题|题目/.test(name)) return edited(mail, { ...mail, subject: text }, `主题改成“${text}”`);
  if (/称呼|收[件信]人|联系人|抬头|名字|^(?:客户|对方|买家|人家|[他她])/.test(name)) {
    const old = mail.greeting[0]?.text ?? 'Hi there,';
    // A recipient is greeted by his first name.
    const person = /称呼|抬头/.test(name) ? text : text.replace(/^(\p{Lu}\p{Ll}+) \p{Lu}\p{Ll}+$/u, '$1');
    const [, word, rest] = /^(Hi|Hello|Dear)\b(.*)$/.exec(text) ?? [];
    const isTitle = /^(?:Mr|Ms|Mrs|Dr|Prof)\b/.test(person);
    const greeting = !word
      ? old.replace(/^(\w+)[ ,].*/, `${isTitle ? 'Dear' : '$1'} ${person}`)
      : rest
        ? text
        : old.replace(/^\w+/, word);
    const polite = greeting.replace(/^Dear there/, 'Dear Sir or Madam').replace(/[^,]$/, '$&,');
    const after = { ...mail, greeting: [paragraphOf(polite)] };
    return edited(mail, after, `称呼改成“${text}”`);
  }
  const { sentences: old, problems } = findSentences(name, mail, context);
  if (!old.length) return refuse(`“${name}”没有改：${problems.join('；')}`);
  const sentence = text.includes(' ') ? sentenceOf(text, context.trade) : text;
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
  const unchanged = from === to ? undefined : `邮件里没有找到“${from}”，没有改`;
  return edited(mail, after, `“${from}”改成“${to}”`, unchanged);
}

/** Changes a figure in the sentences that a request means: "1 毫米" in "They are 1 mm thick.", else everywhere. */
function changeFigure(mail: Mail, name: string, from: string, to: string, context: EditContext): MailEdit {
  const { sentences } = findSentences(name, mail, context);
  const change = (one: string) => replaceWords(one, from.replace('-', '–'), to.replace('-', '–')).text;
  const after = changeSentences(mail, (one) => (sentences.includes(one) ? change(one) : one));
  return writeMail(after) === writeMail(mail)
    ? replaceText(mail, from, to)
    : edited(mail, after, `“${from}”改成“${to}”`);
}

const NEW_TEXT = patternOf('new text');

/** Replaces a figure, a part or words. Undefined if the request asks for something else. */
export function replaceInMail(mail: Mail, clause: string, context: EditContext): MailEdit | undefined {
  const [, part = '', name = ''] = NEW_TEXT.exec(clause) ?? [];
  if (name) return replacePart(mail, part, quotedIn(name) ?? name.trim(), context);
  const replacement = replacementIn(clause.replaceAll(/(?<=\d)\s*[到至~]\s*(?=\d)/g, '-'));
  if (!replacement) return undefined;
  const { from, to, isLiteral } = replacement;
  // Units are left out, because the mail has them in English.
  const [old, now] = [from, to].map((words) => {
    const [, figure = '', power] = /^(\d[\d,.–-]*)\s*([千万]?)\p{sc=Han}*$/u.exec(words) ?? [];
    return power ? amountInEnglish(figure + power)?.split(' ')[0] : figure;
  });
  if (old && now) return changeFigure(mail, from, old, now, context);
  // "价格改成715"
  const [figure, ...others] = /^[\d.,]+$/.test(to)
    ? (findSentences(from, mail, context)
        .sentences.join(' ')
        .match(/(?<![\w.])\d[\d.,]*(?<![.,])/g) ?? [])
    : [];
  if (figure && !others.length) return changeFigure(mail, from, figure, to, context);
  const fact = FACTS.find(({ words }) => words.test(from));
  if (fact && /\d/.test(to) && !/^[^\p{sc=Han}]*\d/u.test(from) && !englishIn(to)) return undefined;
  // "照片改成目录"
  const [oldName, newName] = [from, to].map((words) => QUESTION_NAMES.find(([, one]) => one === words)?.[0]);
  if (oldName && newName) return replaceText(mail, oldName, newName);
  if (!isLiteral && isDescription(to.replace(/的$/, ''))) return undefined;
  // "打样那句改成一周内寄出"
  const [subject = ''] = /^.+(?=[这那][两几]?句)/.exec(from) ?? [];
  const text = isLatin(to)
    ? to
    : (subject && claimInEnglish(subject + to, context.trade)) || claimInEnglish(to, context.trade);
  if (!text) return undefined;
  if (/^(?:问题)?$/.test(from) && text.endsWith('?')) return replacePart(mail, '最后的问题', text, context);
  if (!from) return refuse(`没有改成“${text}”：要换掉哪一句？可以说“第二句换成……”`);
  // "主题里的 towels" names the word, not the subject.
  const words = isLatin(from) ? from : /[A-Za-z][^\p{sc=Han}]*$/u.exec(from)?.[0];
  const isWholeSubject = /主题|标题/.test(from) && !mail.subject.includes(words ?? '');
  return words && !isWholeSubject ? replaceText(mail, words, text) : replacePart(mail, from, text, context);
}
