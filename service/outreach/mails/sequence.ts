import type { SentMail } from '../records';
import { count, countMails, groupMails } from './status';
import { rate } from './records';

/** Results of the first, second and later mails of all sequences. */
export const sequenceRows = (sent: readonly SentMail[]) =>
  groupMails(sent, 'sequence_no').map((mails) => {
    const delivered = count(mails, 'delivered');
    const figures = countMails(mails);
    return {
      sequence_no: mails[0]?.sequence_no ?? 0,
      ...figures,
      open_rate: rate(figures.opened, delivered),
      reply_rate: rate(figures.replied, delivered),
      bounce_rate: rate(figures.bounced, figures.sent),
      suggestion: figures.replied ? '保持现在的写法' : '结尾换成一个好回答的问题',
    };
  });
