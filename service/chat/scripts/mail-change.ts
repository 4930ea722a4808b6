import { clausesOf } from '../../edit-requests/read-request';
import { editMailBy } from '../../outreach/texts/edit-mail';
import { quoteMail } from '../../outreach/texts/quoted-mail';
import type { AnswerScript } from './script';

/** Changes the mail that the chat has shown last. Planned mails change in the chat of their plan. */
export const changeMail: AnswerScript = (reply, { text, lastMail, trade, translate = String }) => {
  reply.step('查看邮件').endSteps();
  if (!lastMail) {
    reply.say(
      '这个对话里还没有邮件。可以先说“给某某公司写一封开发信”；已经排好的触达邮件，请在「触达概览」里打开那家公司再改。',
    );
    return {};
  }
  const { mail, notes, unknown } = editMailBy(lastMail, clausesOf(text), { trade, translate });
  const lines = [...notes, ...unknown.map((clause) => `“${clause}”我还做不到`)].map((note) => `- ${note}`);
  reply.say(
    [
      mail === lastMail ? '邮件没有改动。' : '改好了：',
      lines.join('\n'),
      mail === lastMail
        ? '可以说：改短、更客气、只问一个问题、加上起订量或交期，或者把“旧的”改成“新的”。'
        : quoteMail(mail),
    ].join('\n\n'),
  );
  return { intent: ['outreach_email'] };
};
