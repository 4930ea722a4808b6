import { firstMail } from '../../outreach/texts/first-mails';
import { quoteMail } from '../../outreach/texts/mail-parts';
import type { Work } from './script';

/** Writes a first mail in English to each attached company, else to the one that the chat is about. */
export const mail: Work = {
  label: '写开发信',
  example: '给 Nordwind Handels GmbH 写一封开发信',
  words: /开发信|写.*邮件/,
  usesTrade: true,
  script(reply, { companies, trade, quotes }) {
    const recipients = quotes.length ? companies : companies.slice(0, 1);
    reply
      .step('了解收件人', [recipients.length ? `共 ${recipients.length} 家公司` : '没有指定公司'])
      .step('撰写开发信');
    // The client also shows the mail of a quoted company in that company's profile.
    if (quotes.length === 1 && recipients[0]) reply.company(recipients[0]);
    const mails = recipients.map(
      ({ display_name, key_contact }) =>
        `### ${display_name}\n\n${quoteMail(firstMail(display_name, key_contact[0]?.name ?? '', trade))}`,
    );
    const general = quoteMail(firstMail('your company', '', trade));
    reply
      .endSteps()
      .say(
        `${mails.join('\n\n') || general}\n\n信里只有你的产品和署名。接着可以说“短一点”“正式一点”，或者“加上 We can visit you in May.”`,
      );
    return { intent: ['outreach_email'], kb_used: false };
  },
};
