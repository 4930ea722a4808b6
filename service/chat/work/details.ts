import { replaceCountries } from '../../prospects/markets';
import { UNKNOWN_GOODS, type Details, type Trade } from '../../trade/trade';
import type { Reply } from '../answer/reply';
import { KIND } from './find-buyers';
import type { ScriptInput, Work } from './script';

const OWN_GOODS = /(?:^|[，。,\s])我们?是?[做卖]([^，。,\s]+?)的?(?:[，。,\s]|$)/;
const OWN_FACTORY = /我们?是[^，。,\s]*的([^的，。,\s]{2,8})工厂/;
const WANTED_GOODS = new RegExp(
  `的(?!大型|中型|小型|潜在|专业|优质|主要)([^的和或、，。：,\\s\\d]{2,8}?)(?:${KIND.source}|买家)`,
);
/** The goods that a request names: "我们是做马蹄铁的，帮我找德国客户", "我们是宁波的马蹄铁工厂", "帮我找德国马蹄铁进口商"; '' if it names none. */
const goodsIn = (text: string): string =>
  (OWN_GOODS.exec(text) ?? OWN_FACTORY.exec(text) ?? WANTED_GOODS.exec(replaceCountries(text, '的')))?.[1] ??
  '';

/** Whether the user's goods or signature are still unknown. The settings of an agent say enough. */
export function lacksDetails({ text, trade, agentSearch }: ScriptInput): boolean {
  const goods = goodsIn(text);
  const isNew = goods !== '' && trade.goods.every(({ name }) => !goods.includes(name));
  return !agentSearch && (trade.isUnknown || isNew || !trade.sender);
}

/** What the form need not ask: the goods that the request names, else the earlier ones, and how the user signs. */
export function knownDetails(request: string, trade: Trade): Details {
  const { company, sender, isUnknown } = trade;
  const [{ name, english }] = trade.goods;
  const goods = goodsIn(request) || (name === UNKNOWN_GOODS ? '' : name);
  return { goods, english: goods === name && !isUnknown ? english : '', company, sender };
}

/**
 * Asks for all that searches and mails say about the user, or with `known` for what is missing. Afterwards the assistant continues with
 * this work.
 */
export function askForDetails(reply: Reply, work: string, known?: Details): void {
  const required = known ? '（必填）' : '';
  const questions = [
    { id: 'goods', question: `你卖什么？${required}例如：不锈钢厨具` },
    {
      id: 'english',
      question: known?.goods
        ? `${known.goods}的英文怎么写？${required}`
        : `英文怎么写？${required}例如：stainless steel kitchenware`,
    },
    { id: 'company', question: '公司的英文名？例如：Ningbo Bright Tools Co., Ltd.' },
    { id: 'sender', question: `邮件署名写谁？${required}用英文，例如：Lily Chen` },
  ] as const;
  reply.step('理解需求', ['先填一次你的资料，以后都用它']).askInSteps('需要你补充信息', {
    approval_scope: 'ask_user_question',
    allow_text_input: true,
    approval_id: `form:${work}`,
    questions: questions.filter(({ id }) => !known?.[id]),
  });
}

const inEnglish = (text = ''): string => (/\p{sc=Han}/u.test(text) ? '' : text.trim());
/**
 * What is known after the user has filled in the form; empty fields change nothing. Mails are in English, so Chinese is left out of them.
 */
export function readDetails(entered: Readonly<Record<string, string>>, known: Details): Details | undefined {
  if (!('english' in entered || 'sender' in entered)) return undefined;
  const goods = entered['goods'] || known.goods;
  return {
    goods,
    english: inEnglish(entered['english']) || (goods === known.goods ? known.english : ''),
    company: inEnglish(entered['company']) || known.company,
    sender: inEnglish(entered['sender']) || known.sender,
  };
}

export const details: Work = {
  label: '填写我的资料',
  example: '填写我的资料',
  words: /我的资料|^我们.*(?:[做卖]|生产|经营)/,
  usesTrade: true,
  script(reply, { entered, trade }) {
    if (!entered) {
      askForDetails(reply, 'details');
      return {};
    }
    const [{ name, english }] = trade.goods;
    const signature = [trade.sender, trade.company].filter(Boolean).join('，');
    reply
      .endSteps()
      .say(
        `记住了：产品是${name}（${english}），${signature ? `署名是“${signature}”` : '没有填署名'}。要改的话，再说一次“填写我的资料”。`,
      );
    return {};
  },
};
