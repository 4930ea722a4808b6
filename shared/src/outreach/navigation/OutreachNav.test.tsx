import { render, screen, within } from '@testing-library/react';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { getRawPathFromWindow } from '@/routing/web-path';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { OutreachNav } from './OutreachNav';

const service = testService({ as: 'complete' });
/** Matches the row, not its menu. */
const LUNA = /^Luna(?!的)/;

/** Names of the selected entries; those of assistants without their status. */
const selectedEntries = () =>
  screen
    .getAllByRole('button', { current: true })
    .map(({ textContent }) => textContent?.replace(/(待审批)?(工作|休息)时间$/, ''));
async function open(address = '/outreach') {
  startRouter(address);
  render(<OutreachNav />, { wrapper: ClientStores });
  await screen.findByRole('button', { name: LUNA });
}
const runMenuAction = async (agent: string, name: string) => {
  await press(`${agent}的更多操作`);
  await user.click(await screen.findByRole('menuitem', { name }));
};

test('selects assistant and tab through the address, and follows the events of the workbench', async () => {
  await open();
  expect(selectedEntries()).toEqual(['全部触达助手', '触达工作台']);
  await press(LUNA);
  await press('发信记录');
  expect(getRawPathFromWindow()).toBe('/outreach?tab=email_records&agentId=21');
  expect(selectedEntries()).toEqual(['Luna', '发信记录']);
  act(() => emitCrossPlatformEvent('outreach:workbenchScopeChange', { agentId: null, tab: 'dashboard' }));
  expect(selectedEntries()).toEqual(['全部触达助手', '数据看板']);
});

test("on an assistant's own page only the assistant is selected, and tabs open for all assistants", async () => {
  await open('/outreach/detail?agentId=21&tab=dashboard');
  expect(selectedEntries()).toEqual(['Luna']);
  await press('数据看板');
  expect(getRawPathFromWindow()).toBe('/outreach?tab=dashboard');
});

test('pauses an assistant after confirmation; a failure can be retried', async () => {
  await open();
  service.faults.add({ path: '/agents/21', method: 'PUT', status: 500, times: 1 });
  await runMenuAction('Luna', '暂停工作');
  const dialog = await screen.findByRole('dialog', { name: '暂停工作' });
  const confirm = () => user.click(within(dialog).getByRole('button', { name: '确认暂停' }));
  await confirm();
  expect(service.world.get(agents).find(({ id }) => id === 21)?.schedule_enabled).toBe(true);
  await confirm();
  expect(service.world.get(agents).find(({ id }) => id === 21)?.schedule_enabled).toBe(false);
  expect(screen.queryByRole('dialog')).toBeNull();
  await press('Luna的更多操作');
  expect(await screen.findByRole('menuitem', { name: '恢复工作' })).toBeTruthy();
});

test('an assistant cannot be copied again while its copy is being created', async () => {
  await open();
  let answer: (() => void) | undefined;
  const isAnswered = new Promise<void>((resolve) => (answer = resolve));
  const { fetch } = globalThis;
  const held = vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (init?.method === 'POST') await isAnswered;
    return fetch(input, init);
  });
  await runMenuAction('Luna', '复制配置并新建');
  await press('Luna的更多操作');
  expect((await screen.findByRole('menuitem', { name: /复制/ })).ariaDisabled).toBe('true');
  answer?.();
  await screen.findByRole('button', { name: /^Luna 副本(?!的)/ });
  held.mockRestore();
});

test('settings open as a page until the workbench has loaded, which then opens them itself', async () => {
  await open();
  await runMenuAction('Luna', '编辑');
  expect(getRawPathFromWindow()).toBe('/outreach/detail?agentId=21&tab=task_config');

  act(() => navigation.navigate('/outreach'));
  const opened = vi.fn();
  const workbench = subscribeCrossPlatformEvent('outreach:workbenchOpenConfig', opened);
  await runMenuAction('Luna', '编辑');
  workbench.remove();
  expect(opened).toHaveBeenCalledExactlyOnceWith({ agentId: 21 });
  expect(getRawPathFromWindow()).toBe('/outreach');
});

test("a colleague's assistant is read-only", async () => {
  service.signIn('admin');
  render(<OutreachNav />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: 'Nico的更多操作' }));
  expect((await screen.findAllByRole('menuitem')).map(({ textContent }) => textContent)).toEqual([
    '查看配置',
  ]);
});
