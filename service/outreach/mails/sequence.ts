import type { SentMail } from '../records';
import { count, countMails, groupMails } from './status';
import { rate } from './records';

function suggestion(open: number, reply: number, bounce: number): string {
  if (bounce > 0.1) return '先核对收件地址';
  if (open < 0.3) return '换一个更具体的主题';
  return reply ? '保持现在的写法' : '结尾换成一个好回答的问题';
}

/** Results of the first, second and later mails of all sequences. */
export const sequenceRows = (sent: readonly SentMail[]) =>
  groupMails(sent, 'sequence_no').map((mails) => {
    const delivered = count(mails, 'delivered');
    const figures = countMails(mails);
    const rates = {
      open_rate: rate(figures.opened, delivered),
      reply_rate: rate(figures.replied, delivered),
      bounce_rate: rate(figures.bounced, figures.sent),
    };
    return {
      sequence_no: mails[0]?.sequence_no ?? 0,
      ...figures,
      ...rates,
      suggestion: suggestion(rates.open_rate, rates.reply_rate, rates.bounce_rate),
    };
  });
