import { expect, test } from 'vitest';
import { requestAs } from '../ask';
import { DAY } from '../core/clock';
import { createService } from '../core/service';
import { members } from './pool/members';
import { isOpen } from './pool/status';

test('a plan changes after the assistant has announced the change in its chat', async () => {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const member = service.world
    .get(members)
    .find(({ left, plan }) => !left && (plan?.steps.filter(isOpen).length ?? 0) > 1);
  const open = () => (member?.plan?.steps ?? []).filter(isOpen);
  const dues = () => open().map(({ scheduled_at }) => Date.parse(scheduled_at));
  const path = `/agents/${member?.agent_id}/outreach-pool/members/${member?.company_basic_id}/revision-chat`;
  const { data } = await (await ask('POST', path, {})).json();
  expect((await (await ask('POST', path, {})).json()).data.chat_id).toBe(data.chat_id);
  const say = async (message: string) =>
    (await ask('POST', `/chats/${data.chat_id}/messages`, { message })).text();

  const before = dues();
  await say('把后面的邮件都推迟两天');
  expect(dues()).toEqual(before.map((due) => due + 2 * DAY));
  await say('最后一封删掉');
  expect(open()).toHaveLength(before.length - 1);
  await say('改成只问一个问题 <b>');
  expect(open()[0]?.full_text).toContain('A short “yes” is enough.');
});
