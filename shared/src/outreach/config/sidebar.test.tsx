import { act, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { loadedData } from '@/core/reading';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { useSeaGroups } from '@/prospects/grouping/use-sea-groups';
import { keepNotices, press, user } from '@/testing/user';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { triggerOutreachAccountsChanged } from '../accounts/accounts-changed';
import { disconnectOutreachEmailAccount } from '../calls/accounts';
import { resetOutreachFeatures } from '../state/features';
import { OutreachConfigSidebar } from './OutreachConfigSidebar';

const service = testService({ as: 'complete' });
keepNotices();
const onClose = vi.fn<() => void>();
beforeEach(() => {
  onClose.mockClear();
  resetOutreachFeatures();
});

const [LUNA, THEO, KAI] = [21, 22, 24];
const Sidebar = ({ id, open = true }: { id: number; open?: boolean }) => (
  <OutreachConfigSidebar open={open} agentId={id} onClose={onClose} containerWidth={1000} overlay />
);
const openSidebar = (id: number) => render(<Sidebar id={id} />, { wrapper: ClientStores });
const enableFullForm = () =>
  service.faults.add({ path: '/outreach/features', body: { data: { flags: { form_v2: false } } } });
const nameField = () => screen.findByRole<HTMLInputElement>('textbox', { name: '助手名称' });
const sentForm = () => service.sent(`PUT /agents/${LUNA}`).at(-1) as { name: string } | undefined;

it('closing the drawer with unsaved changes requires confirmation', async () => {
  openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  await press('关闭配置侧边栏');
  await press('继续编辑');
  expect((await nameField()).value).toBe('Luna 2');
  expect(onClose).not.toHaveBeenCalled();
  await press('放弃修改');
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '放弃修改' }));
  expect(onClose).toHaveBeenCalledOnce();
  expect((await nameField()).value).toBe('Luna');
  await press('关闭');
  expect(onClose).toHaveBeenCalledTimes(2);
});

it('loads the settings again after a failure', async () => {
  service.faults.add({ path: '/agents/:id/schedule', status: 500, times: 1 });
  openSidebar(LUNA);
  await screen.findByText('任务配置加载失败');
  await press('重试');
  expect((await nameField()).value).toBe('Luna');
  expect(onClose).not.toHaveBeenCalled();
});

it('loads the settings that an expired session has refused once the user has signed in again', async () => {
  service.faults.add({ path: '/agents/:id', status: 401, times: 1 });
  openSidebar(LUNA);
  await screen.findByText('任务配置加载失败');
  await waitFor(() => expect(localStorage.getItem('sw.auth.access_token')).toBeNull());
  service.signIn('complete');
  const key = 'sw.auth.expires_at';
  const newValue = localStorage.getItem(key);
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key, newValue })));
  expect((await nameField()).value).toBe('Luna');
});

it("closes settings that could not be loaded without asking about another assistant's changes", async () => {
  const { rerender } = openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  service.faults.add({ path: `/agents/${THEO}/schedule`, status: 500 });
  rerender(<Sidebar id={THEO} />);
  await screen.findByText('任务配置加载失败');
  await press('关闭配置侧边栏');
  expect(onClose).toHaveBeenCalledOnce();
});

it('keeps edits made while a save is pending as unsaved changes', async () => {
  openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  service.faults.add({ path: '/agents/:id', method: 'PUT', slow: 300 });
  await press('保存配置');
  await user.type(await nameField(), '3');
  await screen.findByRole('button', { name: '保存配置', busy: false });
  expect(sentForm()?.name).toBe('Luna 2');
  expect((await nameField()).value).toBe('Luna 23');
  expect(screen.getByText('当前有未保存的修改')).toBeTruthy();
  await press('保存配置');
  await screen.findByText('配置已与服务端同步');
  expect(sentForm()?.name).toBe('Luna 23');
});

it('offers to fill the pool again once a pending save has ended', async () => {
  enableFullForm();
  openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  const fill = screen.getByRole<HTMLButtonElement>('button', { name: '按照下方条件补池' });
  const finishSaving = service.hold(`PUT /agents/${LUNA}`);
  await press('保存配置');
  expect(fill.disabled).toBe(true);
  finishSaving();
  await waitFor(() => expect(fill.disabled).toBe(false));
});

it('closes without a question while everything is being saved; after a failure the edits are back', async () => {
  const { rerender } = openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  const finishSaving = service.hold(`PUT /agents/${LUNA}`);
  service.faults.add({ path: '/agents/:id', method: 'PUT', status: 403 });
  await press('保存配置');
  await user.type(await nameField(), '3');
  await press('关闭配置侧边栏');
  await press('继续编辑');
  await user.type(await nameField(), '{Backspace}');
  await press('关闭配置侧边栏');
  expect(onClose).toHaveBeenCalledOnce();
  rerender(<Sidebar id={LUNA} open={false} />);
  finishSaving();
  rerender(<Sidebar id={LUNA} />);
  await screen.findByRole('button', { name: '保存配置', busy: false });
  expect((await nameField()).value).toBe('Luna 2');
  expect(screen.getByText('当前有未保存的修改')).toBeTruthy();
});

it('saving an invalid form focuses the first invalid field and sends no request', async () => {
  openSidebar(LUNA);
  await user.clear(await nameField());
  await user.clear(screen.getByRole('textbox', { name: '触达目标画像' }));
  await press('保存配置');
  await screen.findByText('请填写触达目标画像');
  expect((await nameField()).getAttribute('aria-invalid')).toBe('true');
  expect(document.activeElement).toBe(await nameField());
  expect(sentForm()).toBeUndefined();
});

it('keeps unsaved changes while another assistant is open', async () => {
  const { rerender } = openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  rerender(<Sidebar id={THEO} />);
  await waitFor(async () => expect((await nameField()).value).toBe('Theo'));
  rerender(<Sidebar id={LUNA} />);
  await waitFor(async () => expect((await nameField()).value).toBe('Luna 2'));
  expect(screen.getByText('当前有未保存的修改')).toBeTruthy();
});

it('closing after a failed load does not discard the edits of another assistant', async () => {
  const { rerender } = openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  service.faults.add({ path: '/agents/:id/schedule', status: 500, times: 1 });
  rerender(<Sidebar id={THEO} />);
  await screen.findByText('任务配置加载失败');
  await press('关闭配置侧边栏');
  expect(onClose).toHaveBeenCalledOnce();
  rerender(<Sidebar id={LUNA} />);
  expect((await nameField()).value).toBe('Luna 2');
});

/** Shows a text once the groups have loaded, so that the test can wait for the form's defaults. */
const GroupsLoaded = () => (loadedData(useSeaGroups()) ? <i>公海分组已读</i> : null);

it.each([
  {
    result: 'preselects a group',
    given: 'the full form is enabled',
    prepare: enableFullForm,
    state: '当前有未保存的修改',
  },
  {
    result: 'changes nothing',
    given: 'the features could not be loaded',
    prepare: () => service.faults.add({ path: '/outreach/features', status: 500 }),
    state: '配置已与服务端同步',
  },
])('$result for an assistant without a group when $given', async ({ prepare, state }) => {
  prepare();
  render(
    <>
      <Sidebar id={THEO} />
      <GroupsLoaded />
    </>,
    { wrapper: ClientStores },
  );
  await nameField();
  await screen.findByText('公海分组已读');
  await screen.findByText(/设定潜客筛选规则/);
  expect(await screen.findByText(state)).toBeTruthy();
});

it('keeps a selected group that is missing in an outdated list', async () => {
  enableFullForm();
  const defaultGroup = { id: 1, name: '默认分组', is_default: true };
  service.faults.add({ path: '/prospect/sea-groups', body: { data: [defaultGroup] }, times: 1 });
  openSidebar(LUNA);
  await nameField();
  await waitFor(() => expect(service.sent('GET /prospect/sea-groups').length).toBeGreaterThan(1));
  await user.type(await nameField(), ' 2');
  await press('保存配置');
  await screen.findByText('配置已与服务端同步');
  const luna = service.world.get(agents).find(({ id }) => id === LUNA);
  expect(luna?.prompt_slots).toMatchObject({ prospect: { sea_group_ids: [2] } });
});

it('shows load failures of groups and knowledge base, not that they are missing', async () => {
  enableFullForm();
  const endFault = service.faults.add({ path: '/prospect/sea-groups', status: 503 });
  service.faults.add({ path: '/kb/overview', status: 503 });
  render(
    <>
      <Sidebar id={LUNA} />
      <ToastComponent config={desktopToastConfig} />
    </>,
    { wrapper: ClientStores },
  );
  const failure = await screen.findByText(/公海分组加载失败/);
  await press('开始优化');
  await screen.findByText('服务暂时不可用，请稍后重试');
  endFault();
  await user.click(within(failure.parentElement!).getByRole('button', { name: '重试' }));
  await screen.findByRole('button', { name: /默认分组/ });
});

it('does not mark the mailbox as invalid when the accounts could not be loaded', async () => {
  service.faults.add({ path: '/email-imap/accounts', status: 500, times: 1 });
  openSidebar(LUNA);
  const failure = await screen.findByText(/发信账号加载失败/);
  await user.clear(await nameField());
  await press('保存配置');
  await waitFor(async () => expect((await nameField()).getAttribute('aria-invalid')).toBe('true'));
  const mailbox = document.querySelector('[data-field="schedule.email_account_id"]')!;
  expect(mailbox.querySelector('[class*=wrong]')).toBeNull();
  expect(mailbox.textContent).toContain('已绑定账号');
  await user.click(within(failure.parentElement!).getByRole('button', { name: '重试' }));
  await within(mailbox as HTMLElement).findByText('lin@lanche.example');
});

it('does not say that the user has no mailbox when the accounts could not be loaded', async () => {
  const kai = service.world.get(agents).find(({ id }) => id === KAI)!;
  Object.assign(kai.prompt_slots.schedule!, { email_account_id: null });
  service.faults.add({ path: '/email-imap/accounts', status: 500, times: 1 });
  openSidebar(KAI);
  await screen.findByText(/发信账号加载失败/);
  expect(screen.queryByText(/^你还没有绑定可用发信邮箱/)).toBeNull();
  await press('重试');
  await screen.findByText(/^当前未指定发信邮箱/);
});

it('does not doubt the mailbox when only the LinkedIn accounts could not be loaded', async () => {
  service.faults.add({ path: '/linkedin/accounts', status: 500 });
  openSidebar(LUNA);
  await screen.findByText('lin@lanche.example');
  expect(screen.queryByText(/发信账号加载失败/)).toBeNull();
});

it('allows replacing a mailbox that is disconnected while the form is open', async () => {
  openSidebar(LUNA);
  await user.type(await nameField(), ' 2');
  await screen.findByText(/^已绑定邮箱不可更改/);
  await disconnectOutreachEmailAccount(1);
  triggerOutreachAccountsChanged();
  expect(await screen.findByRole('combobox', { name: 'lin@lanche.example' })).toBeTruthy();
  expect((await nameField()).value).toBe('Luna 2');
  expect(screen.getByText(/^当前邮箱已失效/)).toBeTruthy();
  await user.click(screen.getByRole('button', { name: '清除所选账号' }));
  expect(screen.queryByText(/^当前邮箱已失效/)).toBeNull();
});

it.each([
  {
    result: 'preselects a mailbox',
    given: 'the first one is connected while the form is open',
    hadMailbox: false,
    state: '当前有未保存的修改',
  },
  {
    result: 'selects no mailbox',
    given: 'one was already connected',
    hadMailbox: true,
    state: '配置已与服务端同步',
  },
])('$result for an assistant without one when $given', async ({ hadMailbox, state }) => {
  const kai = service.world.get(agents).find(({ id }) => id === KAI)!;
  Object.assign(kai.prompt_slots.schedule!, { email_account_id: null });
  if (!hadMailbox) service.faults.add({ path: '/email-imap/accounts', body: { data: [] }, times: 1 });
  openSidebar(KAI);
  await screen.findByText(hadMailbox ? /^当前未指定发信邮箱/ : /^你还没有绑定可用发信邮箱/);
  triggerOutreachAccountsChanged();
  expect(await screen.findByText(state)).toBeTruthy();
});

it('the duration field applies each edit, but reformats the text only on blur', async () => {
  openSidebar(LUNA);
  const hours = await screen.findByRole<HTMLInputElement>('textbox', { name: '工作时长' });
  await user.clear(hours);
  await user.type(hours, '7.5');
  expect(hours.value).toBe('7.5');
  expect(screen.getByText(/^工作时间：/).textContent).toContain('09:00-16:30');
  await user.clear(hours);
  await user.tab();
  expect(hours.value).toBe('0.5');
  // 7 h 20 min, which other clients can set.
  await user.type(hours, '{Control>}a{/Control}7.3333333');
  await user.tab();
  expect(hours.value).toBe('7.33');
});

it('a generated profile replaces the old one and can be undone', async () => {
  render(
    <>
      <Sidebar id={LUNA} />
      <ToastComponent config={desktopToastConfig} />
    </>,
    { wrapper: ClientStores },
  );
  const profile = await screen.findByRole<HTMLTextAreaElement>('textbox', { name: '触达目标画像' });
  const before = profile.value;
  await press('根据潜客生成画像');
  await waitFor(() => expect(service.sent(`POST /outreach/agents/${LUNA}/profile:generate`)).toHaveLength(1));
  service.clock.advance(60_000);
  const done = await screen.findByText('已根据当前潜客样本生成触达目标画像');
  expect(profile.value).not.toBe(before);
  await user.click(within(done.parentElement!).getByRole('button', { name: '撤销' }));
  expect(profile.value).toBe(before);
});
