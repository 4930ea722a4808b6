import { clausesOf } from '../../edit-requests/read-request';
import { editMailBy } from '../../outreach/texts/edit-mail';
import type { MailDraft } from '../../outreach/texts/mail-edit';
import { partNamedIn, readMail } from '../../outreach/texts/mail-paragraphs';
import { CANCELLED, MAILS, numbersNamedIn, OTHERS } from '../../outreach/texts/mails-named';
import { quoteMail } from '../../outreach/texts/quoted-mail';
import { namesStatedIn } from '../../trade/english-names';
import { nameOfOwn } from '../../trade/goods';
import type { AnswerScript, ScriptInput } from './script';
import { says } from './wordings';

/** The parts of a request, each with the mails that it is about: "第一封短一点，标题也换掉". */
function requestsIn({ text, lastMails }: ScriptInput) {
  const all = lastMails.map((_, at) => at + 1);
  let numbers = all;
  return clausesOf(text).map((clause) => {
    numbers = numbersNamedIn(clause, all) ?? numbers;
    const mails = lastMails.filter((_, at) => numbers.includes(at + 1) !== OTHERS.test(clause));
    return { mails, clause: clause.replaceAll(MAILS, '') };
  });
}

const quoteAll = (mails: readonly MailDraft[]) => mails.map(quoteMail).join('\n\n---\n\n');

/** Changes the mails that the chat has shown last. Planned mails change in the chat of their plan. */
export const changeMail: AnswerScript = (reply, input) => {
  const { lastMails, earlierMails, wishes, trade, translate = String } = input;
  reply.step('查看邮件').endSteps();
  const isForAll = says('for all mails', input.text);
  // A name of the goods is right or wrong in every mail.
  const general = clausesOf(input.text).filter(
    (clause) => isForAll || namesStatedIn([clause]).some(({ english }) => english === nameOfOwn(trade)),
  );
  const revisions =
    (general.length && input.revisePlans?.({ ...input, text: general.join('，'), lastMails: [] })) || [];
  if (revisions.length) reply.applyOutcome({ revisions });
  const planned = general.length ? '待发送的和以后写的触达邮件也照这个来' : '';
  if (!lastMails.length) {
    reply.say(
      planned ||
        '这个对话里还没有邮件。可以先说“给某某公司写一封开发信”；已经排好的触达邮件，请在「触达概览」里打开那家公司再改。',
    );
    return {};
  }
  if (says('in Chinese', input.text)) {
    const named = partNamedIn(input.text, readMail(lastMails[0]!.full_text).body);
    reply.say(translate(named?.join(' ') ?? quoteAll(lastMails).replaceAll(/^> ?/gm, '')));
    return {};
  }
  if (earlierMails && says('undo', input.text)) {
    reply.say(`改回来了：\n\n${quoteAll(earlierMails)}`);
    return { intent: ['outreach_email'] };
  }
  const requests = requestsIn(input);
  const edits = lastMails.flatMap((mail) => {
    const clauses = requests.flatMap(({ mails, clause }) => (mails.includes(mail) ? clause : []));
    const isDropped = lastMails.length > 1 && clauses.some((clause) => CANCELLED.test(clause));
    return isDropped ? [] : { before: mail, ...editMailBy(mail, clauses, { trade, wishes, translate }) };
  });
  const notes = [...edits.flatMap((edit) => edit.notes), planned].filter(Boolean);
  const isUnchanged = edits.length === lastMails.length && edits.every(({ mail, before }) => mail === before);
  reply.say(
    [
      isUnchanged ? '邮件没有改动。' : '改好了：',
      [...new Set(notes)].map((note) => `- ${note}`).join('\n'),
      isUnchanged
        ? '可以说：改短、更客气、只问一个问题、加上起订量或交期，或者把“旧的”改成“新的”。'
        : quoteAll(edits.map(({ mail }) => mail)),
    ].join('\n\n'),
  );
  return { intent: ['outreach_email'], untranslated: edits.flatMap(({ untranslated }) => untranslated) };
};
