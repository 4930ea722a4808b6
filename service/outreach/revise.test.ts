import { expect, test } from 'vitest';
import { resolveStepRevisePreset, REVISE_PLAN } from '@/outreach/workbench/model/step-facts';
import { requestAs } from '../ask';
import { DAY } from '../core/clock';
import { createService } from '../core/service';
import { members } from './pool/members';
import { revisePlan } from './pool/revise-plan';
import { isOpen } from './pool/status';
import { editMail } from './texts/edit-mail';
import { writeMail } from './texts/first-mails';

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
  await say('都推迟 2 天');
  expect(dues()).toEqual(before.map((due) => due + 2 * DAY));
  const thirds = open().filter(({ sequence_no }) => sequence_no === 3).length;
  await say('取消第 3 封');
  expect(open()).toHaveLength(before.length - thirds);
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

test('the assistant says that a mail awaits approval again', async () => {
  const { say, open } = await openChat();
  const [mail] = open();
  Object.assign(mail!, { status: 'PENDING', is_approved: true, is_released: false });
  expect(await say('加上 We ship every week.')).toContain('重新批准');
  expect(mail).toMatchObject({ status: 'AWAITING_APPROVAL', is_approved: false });
});

test.each([
  ['短一点', 'May I send you photos and prices?</p>'],
  ['正式一点', '<p>Dear Marisol,</p><p>We are a supplier of'],
  ['称呼改成 Dear Ms Vega', '<p>Dear Ms Vega,</p><p>We supply'],
  ['加上 We can visit you in May.', '<p>We can visit you in May.</p><p>Best regards'],
  ['把“photos”改成“a catalogue”', 'send you a catalogue and prices'],
])('"%s" changes the next mail only', async (request, expected) => {
  const { say, open } = await openChat();
  const [first, ...others] = structuredClone(open());
  await say(request);
  expect(open()[0]!.full_text).toContain(expected);
  expect(open()[0]!.full_text).not.toBe(first!.full_text);
  expect(open().slice(1)).toEqual(others);
});

test('another tone keeps the full stop of a name and the lines of the signature', () => {
  const line = 'We supply lamps and would like to work with Rioverde S.A. de C.V.';
  const signature = 'Lily Chen\nNingbo Lamps Co., Ltd.\nWhatsApp: +86 138';
  const { full_text } = editMail(writeMail('Ana', 'Lamps', [line], signature), '短一点')!;
  expect(full_text).toContain('supply Rioverde S.A. de C.V. with lamps.');
  expect(full_text).toContain(signature.replaceAll('\n', '<br>'));
});

test.each([
  ['planned', 'PENDING', true],
  ['failed', 'FAILED', true],
  ['sent', 'COMPLETED', false],
  ['cancelled', 'CANCELLED', false],
])('a request that was started from a %s mail changes no other', async (_, status, isPossible) => {
  const { member, say } = await openChat();
  const steps = member.plan!.steps;
  const selected = steps.find(isOpen)!;
  Object.assign(selected, { status, is_approved: true });
  const before = structuredClone(steps);
  // As in the company's overview. The first mails to its contacts have the same subject.
  await say(`${resolveStepRevisePreset(selected, selected.subject)}加上 We ship every week.`);
  const changed = steps.filter(({ full_text }, index) => full_text !== before[index]!.full_text);
  expect(changed).toEqual(isPossible ? [selected] : []);
});

test('a message can ask for several changes, also to the same mail', async () => {
  const { say, open } = await openChat();
  const [first, second] = open();
  const added = ['We ship every week.', 'We can visit you in May.'];
  const requests = [
    [first, added[0]],
    [second, added[1]],
    [first, added[1]],
  ] as const;
  const texts = requests.map(([mail, text]) => `${resolveStepRevisePreset(mail!)}加上 ${text}`);
  await say(texts.join('\n').replace('」： ', '」'));
  const textsIn = (mail = first) => added.filter((text) => mail?.full_text.includes(`<p>${text}</p>`));
  expect([textsIn(first), textsIn(second)]).toEqual([added, [added[1]]]);
});

test('a message can ask for changes to a mail and to the whole plan', async () => {
  const { say, open } = await openChat();
  const [mail] = open();
  const planned = mail!.scheduled_at;
  await say(`${resolveStepRevisePreset(mail!)}加上 We ship every week.\n${REVISE_PLAN}都推迟 3 天`);
  expect(mail!.full_text).toContain('We ship every week.');
  expect(Date.parse(mail!.scheduled_at) - Date.parse(planned)).toBe(3 * DAY);
});

test('for other requests the assistant says what it can do, and changes nothing', async () => {
  const { say, open } = await openChat();
  const before = structuredClone(open());
  expect(await say('用德语写')).toContain('计划没有改动');
  expect(open()).toEqual(before);
});

test('the assistant says which part of a request it has left out', async () => {
  const { say } = await openChat();
  expect(await say('改短一点，加上我们有 12 年经验')).toMatch(/“加上我们有 12 年经验”没有做到/);
  const answers = await say('正式一点，谢谢，加上 We ship every week.');
  expect(answers.match(/没有做到|We ship every week\./g)).toEqual([
    '没有做到',
    'We ship every week.',
    'We ship every week.',
  ]);
});
