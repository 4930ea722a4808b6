import type { Details } from '../../trade/trade';
import type { Reply } from '../answer/reply';
import type { Work } from './script';

const QUESTIONS: Record<keyof Details, string> = {
  goods: '你卖什么？例如：不锈钢厨具',
  english: '英文怎么写？例如：stainless steel kitchenware',
  company: '公司的英文名？例如：Ningbo Bright Tools Co., Ltd.',
  sender: '邮件署名写谁？例如：Lily Chen',
};

/** Asks for all that searches and mails say about the user. Afterwards the assistant continues with this work. */
export function askForDetails(reply: Reply, work: string): void {
  reply.step('理解需求', ['先填一次你的资料，以后都用它']).ask({
    approval_scope: 'ask_user_question',
    allow_text_input: true,
    approval_id: `form:${work}`,
    questions: Object.entries(QUESTIONS).map(([id, question]) => ({ id, question })),
  });
}

const inEnglish = (text = ''): string => (/\p{sc=Han}/u.test(text) ? '' : text.trim());
/** What the user has entered. Mails are in English, so Chinese is left out of them. */
export const readDetails = (entered: Readonly<Record<string, string>>): Details | undefined =>
  'goods' in entered
    ? {
        goods: entered['goods'] || '产品',
        english: inEnglish(entered['english']) || 'products',
        company: inEnglish(entered['company']),
        sender: inEnglish(entered['sender']),
      }
    : undefined;

export const details: Work = {
  label: '填写我的资料',
  example: '填写我的资料',
  words: /我的资料/,
  script(reply, { entered, trade }) {
    if (!entered) {
      askForDetails(reply, 'details');
      return {};
    }
    const [{ name, english }] = trade.goods;
    const signature = [trade.sender, trade.company].filter(Boolean).join('，') || '没有填';
    reply
      .endSteps()
      .say(`记住了：产品是${name}（${english}），署名是 ${signature}。要改的话，再说一次“填写我的资料”。`);
    return {};
  },
};
