import { expect, test } from 'vitest';
import { requestAs } from '../../ask';
import type { AccountName } from '../../account/seed';
import { createService } from '../../core/service';
import { spendablePoints } from '../../credit/ledger';
import type { StoredMessage } from '../records';
import { findWork, isWork, workOf, WORKS } from './works';

/** A chat in which each message is answered before the next one. */
async function openChat(name: AccountName = 'complete') {
  const service = createService();
  const ask = requestAs(service, name);
  const { data } = await (await ask('POST', '/chats', { name: '新对话' })).json();
  const path = `/chats/${data.id}/messages`;
  const send = async (body: object): Promise<StoredMessage> => {
    await (await ask('POST', `${path}?check=false`, body)).text();
    return (await (await ask('GET', path)).json()).data.at(-1);
  };
  const say = (message: string) => send({ message });
  const press = ({ id: message_id, interrupts }: StoredMessage, label: string) => {
    const option = interrupts?.at(-1)?.options?.find((one) => one.label === label);
    return send({ message_id, resume_value: { type: 'selection', value: option?.value } });
  };
  /** Fills the form that an answer shows, in the order of its fields. */
  const fillIn = ({ id: message_id, interrupts }: StoredMessage, ...texts: string[]) => {
    const answers = interrupts
      ?.at(-1)
      ?.questions?.map(({ id }, at) => ({ id, selected: [], custom: texts[at] }));
    return send({ message_id, resume_value: { type: 'ask_user_batch', value: JSON.stringify({ answers }) } });
  };
  const points = () => spendablePoints(service.world, `u-${name}`);
  return { say, press, fillIn, points };
}

test('each work is found by its own example', () => {
  for (const name of Object.keys(WORKS).filter(isWork)) {
    const { example } = workOf(name);
    if (example) expect(findWork(example), example).toBe(name);
  }
});

/** The client sends or prefills these. */
test.each([
  ['按当前配置再找一批客户', 'buyers'],
  ['帮我获取一批客户，只要有关键联系人邮箱的，暂时不做背调、不写开发信', 'buyers'],
  ['请帮我寻找与以上公司类似的潜在客户', 'buyers'],
  ['请帮我挖掘这些公司的关键联系人', 'contacts'],
  ['请帮我对以上公司进行一次全面的背景调查', 'check'],
  ['请帮我针对以上公司定制对应的开发信', 'mail'],
  ['帮我写一封专业的开发信，目标客户信息如下：', 'mail'],
  ['结合以下询盘记录，帮我草拟一段合适的回应', 'reply'],
  ['帮我综合评估一下这家公司的交易风险。务必查询海关贸易数据，并结合网络公开的征信信息进行判断。', 'risk'],
  ['基于海关数据，为我分析并预测这家公司的采购周期和节奏，判断下一次可能的采购时间', 'rhythm'],
  ['深入分析一下这家公司的主要竞争对手是谁，以及他们在市场中的定位和份额。', 'competitors'],
])('"%s" asks for %s', (text, name) => expect(findWork(text)).toBe(name));

test('typed texts spend no points; only the button with the price does', async () => {
  const { say, press, points } = await openChat();
  const before = points();
  const offered = await say('帮我找 3 家德国的进口商');
  await say('好的，开始吧');
  await say('写一份波兰市场报告');
  await say('查一下 Muster GmbH 的海关数据');
  await say('今天天气怎么样');
  expect(points()).toBe(before);
  expect(offered.interrupts?.[0]?.message).toBe('找 3 家德国灯具进口商，最多消耗 60 小鱼干。要开始吗？');
  const again = await say('帮我找 3 家德国的进口商');
  expect((await press(again, '开始')).message).toContain('找到 **3 家**德国进口商');
  expect(points()).toBe(before - 60);
});

test('a new user is asked once what he sells; his mails contain only that, in English', async () => {
  const { say, fillIn } = await openChat('newcomer');
  const form = await say('给 Muster GmbH 写一封开发信');
  const entered = ['马蹄铁', 'horseshoes', '宁波铁匠有限公司', 'Lily Chen'];
  const { message } = await fillIn(form, ...entered);
  expect(message).toContain('> We supply horseshoes and would like to work with Muster GmbH.');
  expect(message.match(/^>.*$/gm)?.join('\n')).not.toMatch(/\p{sc=Han}/u);
  expect(message).toContain('> Best regards,\n> Lily Chen\n');
  expect((await say('短一点')).message).toContain('> We supply horseshoes.');
  expect((await say('帮我找德国的客户')).interrupts?.[0]?.message).toContain('德国马蹄铁进口商');
});

test('a text that asks for nothing it can do gets an honest answer, with buttons for what it can', async () => {
  const { say, press } = await openChat();
  const answer = await say('海运费最近为什么涨了？');
  expect(answer.message).toContain('本地演示');
  expect(answer.interrupts?.[0]?.options?.map(({ label }) => label)).toContain('写市场报告');
  expect((await press(answer, '写市场报告')).report_name).toContain('市场分析');
});

test('a buyer is answered in the words that the user writes in English', async () => {
  const { say, fillIn } = await openChat();
  const { message } = await fillIn(await say('帮我回复客户的来信'), 'Our price is USD 4.80.');
  expect(message).toContain('> Our price is USD 4.80.');
});
