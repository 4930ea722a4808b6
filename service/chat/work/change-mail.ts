import { ANY_CHANGE, editMail, EXAMPLES, leftOut } from '../../outreach/texts/edit-mail';
import { quoteMail } from '../../outreach/texts/mail-parts';
import type { Work } from './script';

/** Changes the mails that the chat has shown last. Planned mails change in the chat of their plan. */
export const changeMail: Work = {
  label: '改邮件',
  words: ANY_CHANGE,
  needs: 'mail',
  script(reply, { mails = [], text }) {
    const changed = mails.flatMap((mail) => editMail(mail, text) ?? []);
    reply
      .step('查看邮件')
      .endSteps()
      .say(
        changed.length
          ? ['改好了：', changed.map(quoteMail).join('\n\n---\n\n'), ...leftOut(text)].join('\n\n')
          : `邮件没有改动。这里是本地演示，只会这几种修改：\n\n${EXAMPLES.map((one) => `- ${one}`).join('\n')}\n\n其他的请复制出来自己改。`,
      );
    return { intent: ['outreach_email'] };
  },
};
