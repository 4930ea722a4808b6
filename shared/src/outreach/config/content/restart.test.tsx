import { cleanup, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { press, user } from '@/testing/user';
import { testService } from '../../../../../service/testing';

const service = testService({ as: 'complete' });
const LUNA = 21;

/** Starts the client with an assistant's settings, without anything that an earlier start had in memory. */
async function start(): Promise<void> {
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  vi.resetModules();
  service.faults.add({ path: '/outreach/features', body: { data: { flags: { form_v2: false } } } });
  const [{ ClientStores }, { OutreachConfigSidebar }] = await Promise.all([
    import('@/testing/client-stores'),
    import('../OutreachConfigSidebar'),
  ]);
  render(<OutreachConfigSidebar open agentId={LUNA} onClose={() => {}} containerWidth={1000} overlay />, {
    wrapper: ClientStores,
  });
}
const choose = async (mode: RegExp) => user.click(await screen.findByRole('radio', { name: mode }));
const subject = () => screen.findByRole<HTMLInputElement>('textbox', { name: '邮件主题' });

test('keeps the mails of the mode that is not shown after a restart, before and after a save', async () => {
  await start();
  await choose(/^固定邮件模板/);
  await user.type(await subject(), 'Hello');
  await choose(/^AI 生成/);

  await start();
  await choose(/^固定邮件模板/);
  expect((await subject()).value).toBe('Hello');
  await choose(/^AI 生成/);
  await press('保存配置');
  await screen.findByText('配置已与服务端同步');

  await start();
  await choose(/^固定邮件模板/);
  expect((await subject()).value).toBe('Hello');
  // The user has only looked at them.
  await choose(/^AI 生成/);
  expect(await screen.findByText('配置已与服务端同步')).toBeTruthy();
});
