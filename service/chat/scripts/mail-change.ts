import { clausesOf } from '../../edit-requests/read-request';
import { editMailBy } from '../../outreach/texts/edit-mail';
import { quoteMail } from '../../outreach/texts/quoted-mail';
import type { AnswerScript } from './script';

/** Changes the mails that the chat has shown last. Planned mails change in the chat of their plan. */
export const changeMail: AnswerScript = (reply, { text, lastMails, wishes, trade, translate = String }) => {
  reply.step('查看邮件').endSteps();
  if (!lastMails.length) {
    reply.say(
      '这个对话里还没有邮件。可以先说“给某某公司写一封开发信”；已经排好的触达邮件，请在「触达概览」里打开那家公司再改。',
    );
    return {};
  }
  const edits = lastMails.map((mail) => editMailBy(mail, clausesOf(text), { trade, wishes, translate }));
  const notes = edits.flatMap((edit) => [
    ...edit.notes,
    ...edit.unknown.map((clause) => `“${clause}”我还做不到`),
  ]);
  const isUnchanged = edits.every(({ mail }, at) => mail === lastMails[at]);
  reply.say(
    [
      isUnchanged ? '邮件没有改动。' : '改好了：',
      [...new Set(notes)].map((note) => `- ${note}`).join('\n'),
      isUnchanged
        ? '可以说：改短、更客气、只问一个问题、加上起订量或交期，或者把“旧的”改成“新的”。'
        : edits.map(({ mail }) => quoteMail(mail)).join('\n\n---\n\n'),
    ].join('\n\n'),
  );
  return { intent: ['outreach_email'] };
};
