import { expect, test } from 'vitest';
import { resolveStepRevisePreset, reviseActionCopyPreset } from '@/outreach/workbench/model/step-facts';
import { requestAs } from '../ask';
import { DAY } from '../core/clock';
import { createService } from '../core/service';
import { members, poolOf } from './pool/members';
import { revisePlan } from './pool/revise-plan';
import { isOpen } from './pool/status';
import type { StoredStep } from './records';

async function openChat() {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const member = service.world
    .get(members)
    .find(({ left, plan }) => !left && (plan?.steps.filter(isOpen).length ?? 0) > 3)!;
  const path = `/agents/${member.agent_id}/outreach-pool/members/${member.company_basic_id}/revision-chat`;
  const { data } = await (await ask('POST', path, {})).json();
  expect((await (await ask('POST', path, {})).json()).data.chat_id).toBe(data.chat_id);
  const say = async (message: string): Promise<string> => {
    await (await ask('POST', `/chats/${data.chat_id}/messages`, { message })).text();
    return JSON.stringify(await (await ask('GET', `/chats/${data.chat_id}/messages`)).json());
  };
  return { world: service.world, member, say, open: () => (member.plan?.steps ?? []).filter(isOpen) };
}

test('a plan changes as the assistant has announced it in its chat', async () => {
  const { say, open } = await openChat();
  const dues = () => open().map(({ scheduled_at }) => Date.parse(scheduled_at));
  const before = dues();
  await say('把后面的邮件都推迟两天');
  expect(dues()).toEqual(before.map((due) => due + 2 * DAY));
  const [last] = open().slice(-1);
  await say('最后一封删掉');
  expect(open()).toHaveLength(before.length - 1);
  expect(open()).not.toContain(last);
});

test('only approved words are sent, also of a mail that is approved while it is rewritten', async () => {
  const { world, member, open } = await openChat();
  const [mail] = open();
  const before = { subject: mail!.subject, full_text: mail!.full_text };
  const rewrite = (was_approved: boolean) =>
    revisePlan(world, {
      mission: `mission ${member.id}`,
      changes: [
        {
          kind: 'write',
          step_keys: [mail!.step_key],
          mail: { ...before, subject: 'New' },
          request: '改主题',
          was_approved,
        },
      ],
    });
  Object.assign(mail!, { status: 'PENDING', is_approved: true, is_released: false });
  rewrite(false);
  expect(mail).toMatchObject({ ...before, is_approved: true });
  rewrite(true);
  expect(mail).toMatchObject({ subject: 'New', status: 'AWAITING_APPROVAL', is_approved: false });
});

test.each([
  ['写上产品、我的名字、起订量和交期', ['minimum order is 300 pcs', 'We make LED luminaires', '30 days'], []],
  [
    '短一点，再客气一些',
    ['Dear Marisol,', 'based in Ningbo', 'interested in photos', 'Thank you very much'],
    ['We ship samples'],
  ],
  ['太死板了 说下不用工具就能装吧', ['can be assembled without tools', 'love to work'], []],
  ['称呼错了，人家叫Tomasz，热情点', ['Hi Tomasz,', 'I hope you are doing well.'], ['Marisol']],
  [
    '加上 easy to clean and very light，别客套',
    ['About our LED luminaires: easy to clean and very light.'],
    [],
  ],
  ['语气随意一点', ['Hi Marisol,', 'Can I send you photos'], ['May I']],
  [
    '加上CE认证，标题改一下，短一点',
    ['and would like to work', 'hold CE and RoHS'],
    ['hold CE certification'],
  ],
  ['第二句不好，换一句', ['would be pleased to become'], ['would like to work']],
  ['最后问一下他要不要样品', ['<p>Would you like us to send you samples?</p><p>Best'], ['May I']],
  ['加上保修一年，把一年质保改成两年', ['come with a two-year warranty.'], ['one-year']],
  ['称呼不要用 Hi，用 Dear', ['Dear Marisol,'], ['Hi ']],
  ['不要提价格', ['May I send you photos of a few'], ['prices']],
  [
    '加上付款方式：30%定金，70%发货前付清',
    ['We ask for a 30% deposit and the balance before shipment.'],
    ['70%'],
  ],
  ['再加一句 We fit any ceiling, old or new.', ['certification. We fit any ceiling, old or new.</p>'], []],
  ['最后一句改成：Which sizes do you buy, and why?', ['<p>Which sizes do you buy, and why?</p>'], ['photos']],
  ['加上防水，再加上激光刻字', ['Our LED luminaires are waterproof. They can be laser-engraved.'], []],
  [
    '加上：We ship weekly. 署名Leo Zhao，客气点',
    ['certification. We ship weekly.</p>', 'Dear Marisol', '<br>Leo Zhao<br>'],
    ['Zhao.', 'Lin Zhiyuan'],
  ],
  [
    '删掉“We ship samples within 7 days.”和“We hold CE and RoHS certification.”',
    ['<p>Our lead time is 30 days.</p>'],
    ['Samples', 'RoHS'],
  ],
  ['加上：It is light, and we pack it flat. light那个不能写', ['certification.</p>'], ['pack it', 'It is']],
  ['删掉第二段后面那两句', ['<p>Our lead time is 30 days.</p>'], ['Samples', 'RoHS']],
  ['交期早就说过了，删掉', ['<p>We ship samples'], ['lead time']],
  ['删掉第二段', ['May I send you photos'], ['We ship samples', 'RoHS']],
  ['去掉关于认证的那句', ['We ship samples'], ['RoHS']],
  [
    '把第一段改成“We met in Cologne.”',
    ['<p>We met in Cologne.</p>', 'We ship samples'],
    ['would like to work'],
  ],
  ['交期改成 25 天', ['within 7 days', 'lead time is 25 days'], ['30 days']],
  ['交期改成 6 周', ['lead time is 42 days'], ['30 days']],
  ['交期30天改成25天', ['lead time is 25 days'], ['30 days']],
  ['加上起订量，起订量改成 2 万套', ['minimum order is 20,000 sets.'], ['300 pcs']],
  ['加上起订量，起订量改成一个40尺柜', ['minimum order is one 40-foot container.'], ['300 pcs']],
  ['把“a few products”改成“two <b> products”', ['two &#60;b&#62; products'], ['a few products']],
])('"%s" changes the next mail accordingly', async (request, expected, removed) => {
  const { say, open } = await openChat();
  await say(request);
  const { full_text } = open()[0]!;
  for (const words of expected) expect(full_text).toContain(words);
  for (const words of removed) expect(full_text).not.toContain(words);
});

test('each part of a request changes its own mails, to every contact', async () => {
  const { say, open } = await openChat();
  const answer = await say('第一封加上“We ship in May, June and July.”，第二封短一点，第三封不要了');
  expect(answer).toContain('给 Marisol Ferrer、Álvaro Arranz 的第 1 封邮件：加上');
  expect(open().map(({ full_text }) => full_text.match(/Hi \S+,|May, June and July|minimum order/g))).toEqual(
    [
      ['Hi Marisol,', 'May, June and July'],
      ['Hi Álvaro,', 'May, June and July'],
      ['Hi Marisol,'],
      ['Hi Álvaro,'],
    ],
  );
  await say('给 Álvaro 的那封别写认证');
  expect(open().map(({ full_text }) => full_text.includes('RoHS'))).toEqual([true, false, false, false]);
});

const shipsWeekly = (one: StoredStep | undefined) => one?.full_text.includes('We ship every week.');
test.each([
  ['每家公司的邮件都加上 We ship every week.', true],
  ['其他公司也：加上 We ship every week.', false],
])('"%s" also changes the plans of the other companies', async (request, isForThis) => {
  const { world, member, say, open } = await openChat();
  await say(request);
  const others = poolOf(world, member.agent_id).filter(
    (one) => one !== member && one.plan?.steps.some(isOpen),
  );
  expect(shipsWeekly(open()[0])).toBe(isForThis);
  expect(others.length).toBeGreaterThan(0);
  expect(others.every(({ plan }) => plan?.steps.some(shipsWeekly))).toBe(true);
});

test.each([
  ['planned', 'PENDING', true],
  ['failed', 'FAILED', true],
  ['sent', 'COMPLETED', false],
  ['cancelled', 'CANCELLED', false],
])('a request that was started from a %s mail changes no other', async (_, status, isPossible) => {
  const { member, say } = await openChat();
  const steps = member.plan!.steps;
  const selected = steps.findLast(isOpen)!;
  Object.assign(selected, { status, is_approved: true });
  const before = structuredClone(steps);
  const changed = () => steps.filter(({ full_text }, index) => full_text !== before[index]!.full_text);
  // The company's overview names the mail by its subject, the card on the board by contact and number.
  const preset =
    status === 'FAILED' ? reviseActionCopyPreset(selected.subject) : resolveStepRevisePreset(selected);
  const answer = await say(`${preset}短一点`);
  expect(changed()).toEqual(isPossible ? [selected] : []);
  expect(answer.includes('不在待发送的邮件里')).toBe(!isPossible);
  if (!isPossible) return;
  const { full_text } = selected;
  await say('加上 We ship every week.');
  expect(changed()).toEqual([selected]);
  expect(selected.full_text).not.toBe(full_text);
  expect(selected.status).toBe(status === 'PENDING' ? 'AWAITING_APPROVAL' : status);
});

test('another subject is found for the next mail', async () => {
  const { say, open } = await openChat();
  const { subject } = open()[0]!;
  await say('主题改得更吸引人');
  expect(open()[0]!.subject).not.toBe(subject);
  expect(open()[0]!.subject).toContain('LED luminaires');
  await say('主题太长了');
  expect(open()[0]!.subject).toBe('LED luminaires');
});

test.each([
  '用德语写',
  '删掉',
  '第一封we那句删掉',
  '先加微信，第二天再发邮件',
  '加上付款方式',
  '推迟到周三',
  '去掉价格表',
])('"%s" is not possible: the assistant says so and changes nothing', async (request) => {
  const { say, open } = await openChat();
  const before = structuredClone(open());
  expect(await say(request)).toContain('计划没有改动');
  expect(open()).toEqual(before);
});
