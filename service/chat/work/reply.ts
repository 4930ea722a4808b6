import { writeMail } from '../../outreach/texts/first-mails';
import { quoteMail } from '../../outreach/texts/mail-parts';
import { signatureOf } from '../../trade/trade';
import type { Work } from './script';

const ANSWER = 'answer';

/** Answers a buyer's mail with what the user writes in English. */
export const reply: Work = {
  label: '回复买家',
  words: /回复|回信|回应|怎么回/,
  usesTrade: true,
  script(answer, { received, entered, trade }) {
    if (!entered) {
      answer.step('查看往来邮件', [received ? `${received.person}，${received.company}` : '没有找到来信']);
      if (received) answer.say(`对方写道：\n\n${received.text.replaceAll(/^/gm, '> ')}`);
      answer.ask({
        approval_scope: 'ask_user_question',
        allow_text_input: true,
        approval_id: 'form:reply',
        questions: [{ id: ANSWER, question: '你想怎么答？请用英文写，本地演示不翻译。空着就写稍后答复。' }],
      });
      return {};
    }
    const words = entered[ANSWER] || 'I will send you the details shortly.';
    const lines = ['Thank you for your reply.', words];
    const mail = writeMail(
      received?.person ?? '',
      `Re: ${received?.subject ?? 'your mail'}`,
      lines,
      signatureOf(trade),
    );
    answer.endSteps().say(`\n\n可以这样回复：\n\n${quoteMail(mail)}

本地演示不会发出它。请复制到自己的邮箱，发给${received ? ` ${received.email}` : '买家'}。`);
    return { intent: ['outreach_email'] };
  },
};
