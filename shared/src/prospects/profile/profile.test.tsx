import { act, fireEvent, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ChatContext } from '@/conversation/chat-context';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { companies } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import type { ProspectCompany } from '../data/company';
import { customerType } from '../rules/display';
import { CustomerProvider, useCustomerStore } from '../store/store';
import { CompanyBasicDetail } from './CompanyBasicDetail';
import CompanyBasicDetailPage from './CompanyBasicDetailPage';
import { CompanyDetailScopedContent } from './CompanyDetailScopedContent';
import { nextRequestId } from './next-request-id';
import { parseOutreachEmailFromAdditionalInfo } from './outreach-email';
import { countryName, socialEntries } from './overview-texts';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import type { CompanyBasicDetailProps } from './props';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

async function signedIn() {
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  await waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false));
  const show = (props: CompanyBasicDetailProps) => (
    <CustomerProvider store={store}>
      <CompanyBasicDetail {...props} />
    </CustomerProvider>
  );
  const find = (fits: (company: ProspectCompany) => boolean) =>
    store.getState().companies.find((company) => !company.is_deleted && fits(company)) as ProspectCompany;
  return { store, show, find };
}

it('shows "-" for missing overview values', () => {
  expect([
    customerType('Exporter & importer'),
    customerType('EXPORT'),
    customerType(' x '),
    customerType(''),
  ]).toEqual(['进口商', '出口商', 'x', '']);
  expect([countryName(' US '), countryName('xk'), countryName(null)]).toEqual(['美国', 'xk', '-']);
  const { links, plain } = socialEntries({
    id: 1,
    facebook: 'HTTPS://x.example',
    twitter: ' @x ',
    linkedin: ' ',
  });
  expect([links.map(({ label }) => label), plain]).toEqual([
    ['facebook'],
    [{ label: 'twitter', text: '@x' }],
  ]);
});

const mail = { body: ' Dear Ann \n', body_zh: ' ' };
it.each([
  [{ outreach_email: mail }, { body: 'Dear Ann' }],
  [JSON.stringify({ additional_info: { outreach_email: mail } }), { body: 'Dear Ann' }],
  [{ additional_info: {}, outreach_email: mail }, null],
  [{ outreach_email: JSON.stringify(mail) }, null],
  [{ outreach_email: { body: 5 } }, null],
  ['{', null],
  [[mail], null],
])('reads the drafted mail of %j as %j', (info, found) =>
  expect(parseOutreachEmailFromAdditionalInfo(info)).toEqual(found),
);

it('shows no contact state for an incomplete record and offers no actions if it cannot be loaded', async () => {
  const { show, find } = await signedIn();
  const { id, display_name = '' } = find(({ key_contact }) => !key_contact?.length);
  const stub = { id: 987_654, display_name: 'Stub Ltd' };
  const { rerender } = render(show({ company: stub }), { wrapper: ClientStores });
  expect(screen.queryByText('联系人待挖掘')).toBeNull();
  // This company does not exist.
  expect(await screen.findByText('公司资料加载失败')).toBeTruthy();
  rerender(show({ company: { id, display_name } }));
  expect(await screen.findByText(/^联系人(待|已)挖掘$/)).toBeTruthy();
  expect(screen.queryByRole('button', { name: '编辑潜客资料' })).toBeNull();
});

it('requests a contact search in the selected chat; the icon beside it only shows the price', async () => {
  const { show, find } = await signedIn();
  const requests: ChatComposerRequest[] = [];
  const onOpenChatComposer = (request: ChatComposerRequest) => void requests.push(request);
  const company = find(({ key_contact, company_empty }) => !key_contact?.length && !company_empty);
  const { rerender } = render(show({ company, onOpenChatComposer, selectedChatId: '42' }), {
    wrapper: ClientStores,
  });
  await user.click(await screen.findByRole('button', { name: /^按实际查得结果扣费/ }));
  expect(requests).toEqual([]);
  await user.click(screen.getByRole('button', { name: /^挖掘联系人/ }));
  expect(requests[0]).toMatchObject({ autoSend: true, targetConversationId: '42', forceNewChat: false });
  // Only after the service has accepted the message.
  expect(screen.queryByText('挖掘联系人任务已开始')).toBeNull();
  rerender(show({ company, onOpenChatComposer, selectedChatId: 'new' }));
  await user.click(screen.getByRole('button', { name: '深度背调' }));
  expect(requests[1]).toEqual({
    quotes: [{ type: 'company_basic', id: company.id, display_name: company.display_name }],
    presetMessage: '请帮我对以上公司进行一次全面的背景调查',
    forceNewChat: true,
  });
  rerender(show({ company, onOpenChatComposer, readOnly: true }));
  expect(screen.queryByRole('button', { name: /^挖掘联系人|编辑潜客资料/ })).toBeNull();
});

const editButton = () => screen.queryByRole('button', { name: '编辑潜客资料' });

it('opens the form once per request; a tab that is visible again keeps its state', async () => {
  const { show, find } = await signedIn();
  const company = find(() => true);
  const first = { company, editRequestId: nextRequestId() };
  const view = render(show(first), { wrapper: ClientStores });
  await waitFor(() => expect(view.container.textContent).not.toBe(''));
  await waitFor(() => expect(editButton()).toBeNull());
  await user.click(await screen.findByRole('button', { name: /取消|返回|知道了/ }));
  expect(await screen.findByRole('button', { name: '编辑潜客资料' })).toBe(document.activeElement);
  view.unmount();
  const again = render(show(first), { wrapper: ClientStores });
  expect(await screen.findByRole('button', { name: '编辑潜客资料' })).toBeTruthy();
  again.rerender(show({ company, editRequestId: nextRequestId() }));
  await waitFor(() => expect(editButton()).toBeNull());

  // A form that closes after a slow save does not take the focus.
  const elsewhere = document.body.appendChild(document.createElement('input'));
  elsewhere.focus();
  fireEvent.click(screen.getByRole('button', { name: /取消|返回|知道了/ }));
  await waitFor(() => expect(editButton()).toBeTruthy());
  expect(document.activeElement).toBe(elsewhere);
  elsewhere.remove();
  // A tab in which the form was opened earlier is visible again.
  again.rerender(show(first));
  expect(editButton()).toBeTruthy();
});

it('does not report a missing analysis before the company is loaded, nor after a failure', async () => {
  const { show, find } = await signedIn();
  const company = find(({ key_contact }) => (key_contact?.length ?? 0) > 0);
  service.faults.add({ path: '/prospect/companies/:id' });
  render(show({ company, selectedChatId: 42 }), { wrapper: ClientStores });
  const report = /^未找到与该会话关联/;
  expect(screen.queryByText(report)).toBeNull();
  await screen.findByText('海关贸易记录加载失败');
  expect(screen.queryByText(report)).toBeNull();
  service.faults.clear();
  await user.click(screen.getByRole('button', { name: '重试' }));
  await screen.findByText(report);
});

it('lists the valid chats of a company; opens and closes one', async () => {
  const { store } = await signedIn();
  const chats = [
    null,
    { chat_id: 7 },
    {
      chat_id: 8,
      chat: { id: 8, name: 'Odd', created_at: 'soon' },
      additional_info: '{"blocks":5',
      files: {},
    },
    {
      chat_id: 9,
      chat: { id: 9, name: 'Good', created_at: '2026-03-07T01:05:00' },
      additional_info: {
        blocks: [{ type: 'text', title: '结论', data: '<img src=x onerror=alert(1)>可以' }],
        outreach_email: { body_zh: '您好' },
      },
      files: [{ id: 3, key: 'r.md', meta: { file_name: ' ' } }],
    },
  ] as unknown as NonNullable<ProspectCompany['chats']>;
  const company = { id: -5, display_name: 'Chatty', key_contact: [], chats };
  const { container } = render(
    <CustomerProvider store={store}>
      <CompanyDetailScopedContent company={company} initialChatId={null} />
    </CustomerProvider>,
    { wrapper: ClientStores },
  );
  const odd = await screen.findByRole('button', { name: 'Odd' });
  expect(within(odd).getByText('创建于 -')).toBeTruthy();
  await user.click(odd);
  expect(screen.getByText('暂无 AI 分析内容。')).toBeTruthy();
  expect(screen.getByText('暂无相关报告。')).toBeTruthy();
  await user.click(screen.getByRole('button', { name: '返回 AI 分析列表' }));
  await user.click(screen.getByRole('button', { name: 'Good' }));
  expect(screen.getByText('您好')).toBeTruthy();
  expect(screen.getByRole('radio', { name: '原文' })).toHaveProperty('disabled', true);
  expect(screen.getByText('Report 3')).toBeTruthy();
  await waitFor(() => expect(container.textContent).toContain('可以'));
  expect(container.querySelector('img[onerror], img[src="x"]')).toBeNull();
});

it('keeps the data when a refresh fails', async () => {
  const { store, show, find } = await signedIn();
  const company = find(({ key_contact }) => (key_contact?.length ?? 0) > 0);
  service.faults.add({ path: `/prospect/companies/${company.id}`, status: 500, times: 9 });
  render(show({ company }), { wrapper: ClientStores });
  expect(await screen.findByText('邮箱验证说明')).toBeTruthy();
  act(() => store.getState().patchCompany(company.id, { industry: '新产业' }));
  expect(screen.getByText('新产业')).toBeTruthy();
});

it('shows another device’s changes when the user returns', async () => {
  const { show, find } = await signedIn();
  const company = find(({ industry }) => Boolean(industry));
  render(show({ company }), { wrapper: ClientStores });
  await screen.findByText(company.industry!);
  const stored = service.world.get(companies).find(({ id }) => id === company.id)!;
  stored.industry = '新产业';
  act(() => void window.dispatchEvent(new Event('online')));
  await screen.findByText('新产业');
});

it('shows the company as a page on phones and opens the chat for questions', async () => {
  startRouter(NAVIGATION_ROUTES.CUSTOMER_COMPANY_DETAIL);
  const { store, find } = await signedIn();
  const company = find(({ key_contact, company_empty }) => !key_contact?.length && !company_empty);
  act(() => store.getState().openCompanyDetailFromChat(company.id, 42));
  let chat: ReturnType<typeof ChatContext.useStoreApi> | undefined;
  const Page = () => {
    const known = ChatContext.useStoreApi();
    useEffect(() => void (chat = known), [known]);
    return (
      <CustomerProvider store={store}>
        <CompanyBasicDetailPage />
      </CustomerProvider>
    );
  };
  render(<Page />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('button', { name: /^挖掘联系人/ }));
  expect(chat?.getState().peekPendingComposerIntent()).toMatchObject({
    autoSend: true,
    targetConversationId: 42,
    presetChatInput: '请帮我挖掘该公司的关键联系人',
  });
  await waitFor(() => expect(navigation.getCurrentRoute()).toContain(NAVIGATION_ROUTES.CHAT));
  await user.click(screen.getByRole('button', { name: '返回' }));
  expect(store.getState()).toMatchObject({ selectedCompanyId: null });
  expect(screen.getByText('未找到潜客信息')).toBeTruthy();
});
