import { act, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Profiler } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import type { ProspectCompany } from '../data/company';
import { CompanyDialogsProvider } from '../grouping/CompanyDialogsProvider';
import { CustomerProvider, useCustomerStore } from '../store/store';
import { CompanyBasicCard } from './CompanyBasicCard';
import type { CompanyBasicCardProps } from './props';
import { needsNarrowRow } from './row-fit';
import { rowValues } from './row-values';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const rendered: string[] = [];

/** Renders cards of the signed-in user's companies. */
async function show(rows: (companies: readonly ProspectCompany[]) => CompanyBasicCardProps[]) {
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  await waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false));
  render(
    <CustomerProvider store={store}>
      <CompanyDialogsProvider>
        {rows(store.getState().companies).map((row) => (
          <Profiler
            key={row.company.id}
            id={String(row.company.id)}
            onRender={(id) => void rendered.push(id)}
          >
            <CompanyBasicCard {...row} />
          </Profiler>
        ))}
      </CompanyDialogsProvider>
    </CustomerProvider>,
    { wrapper: ClientStores },
  );
  return store;
}

const own = (companies: readonly ProspectCompany[], fits: (company: ProspectCompany) => boolean) =>
  companies.find((company) => !company.is_deleted && fits(company)) as ProspectCompany;

it.each<[Partial<ProspectCompany>, Partial<ReturnType<typeof rowValues>>]>([
  [{ key_words: ['LED', '', 'lamps'] }, { products: 'LED、lamps' }],
  [
    { key_words: [], industry: null },
    { products: '-', trade: '-', chips: [] },
  ],
  [
    { acquisition_role: 'extra', prospect_type: 'importer', employees: '11-50', country_code: ' DE ' },
    { chips: ['其他相关', '进口商', '11-50', '德国'] },
  ],
  [{ country_code: 'USA' }, { chips: ['usa'] }],
  [{ priority: ' P1 ' }, { priority: { label: '重点跟进', tone: 'brand' } }],
  [{ priority: 'p9' }, { priority: { label: '持续观察', tone: 'quiet' } }],
  [{ priority: '' }, { priority: { label: '待评估', tone: 'quiet' } }],
  [
    { key_contact: [{ name: 'Ann', email: '-', email_status: 'valid' }], email_addresses: ['a@b.example'] },
    { hasVerifiedEmail: false, emails: 1, verifiedEmails: 0, poolBlockReason: undefined },
  ],
])('a row of %j shows %j', (company, values) =>
  expect(rowValues({ id: 1, ...company })).toMatchObject(values),
);

it('uses the narrow layout once the header is a pixel too wide', () => {
  const widths = { header: 800, identity: 400, actions: 300, priority: 84 };
  expect([
    needsNarrowRow(widths),
    needsNarrowRow({ ...widths, priority: 85 }),
    needsNarrowRow({ ...widths, header: 0 }),
  ]).toEqual([false, true, false]);
});

it('selecting a company renders only its row', async () => {
  const store = await show((companies) =>
    companies.slice(0, 5).map((company) => ({ company, selectionMode: true, selectOnCardPress: true })),
  );
  const [first, second] = store.getState().companies as [ProspectCompany, ProspectCompany];
  rendered.length = 0;
  act(() => store.getState().toggleCompanySelected(second.id));
  expect(new Set(rendered)).toEqual(new Set([String(second.id)]));
  // Row and checkbox are separate targets; each press counts once.
  await user.click(screen.getByRole('checkbox', { name: `选择 ${first.display_name}` }));
  await user.click(screen.getByRole('button', { name: second.display_name ?? '' }));
  expect(store.getState().selectedCompanyIds).toEqual([first.id]);
});

it('marks a company as read when its profile is opened', async () => {
  const store = await show((companies) => [
    { company: own(companies, ({ is_read }) => !is_read), onOpenDetail: () => undefined },
  ]);
  const unread = () => store.getState().companies.filter(({ is_read }) => !is_read).length;
  const before = unread();
  await user.click(screen.getByRole('button', { name: /查看完整资料/ }));
  await waitFor(() => expect(unread()).toBe(before - 1));
});

it('opens companies in the order of the presses, even if marking them as read is slow', async () => {
  const onOpenDetail = vi.fn<NonNullable<CompanyBasicCardProps['onOpenDetail']>>();
  const pressed: ProspectCompany[] = [];
  const store = await show((companies) => {
    pressed.push(...companies.filter((company) => !company.is_deleted && !company.is_read).slice(0, 2));
    return pressed.map((company) => ({ company, openDetailOnPress: true, onOpenDetail }));
  });
  service.faults.add({ path: '/prospect/companies/:id/read', slow: 500, times: 1 });
  for (const { display_name: name } of pressed)
    await user.click(screen.getByRole('button', { name: name ?? '' }));
  const isRead = ({ id }: ProspectCompany) =>
    store.getState().companies.find((company) => company.id === id)?.is_read;
  await waitFor(() => expect(pressed.every(isRead)).toBe(true));
  expect(onOpenDetail.mock.calls.map(([{ id }]) => id)).toEqual(pressed.map(({ id }) => id));
});

it('text in a row can be selected without opening the company', async () => {
  const onOpenDetail = vi.fn<() => void>();
  await show((companies) => [
    {
      company: own(companies, ({ key_words }) => !!key_words?.length),
      openDetailOnPress: true,
      onOpenDetail,
    },
  ]);
  const target = screen.getAllByText('主营产品')[0]!.nextElementSibling!;
  await user.pointer([
    { keys: '[MouseLeft>]', target, offset: 0 },
    { target, offset: 4 },
    { keys: '[/MouseLeft]', target },
  ]);
  expect(String(getSelection())).toHaveLength(4);
  expect(onOpenDetail).not.toHaveBeenCalled();
  await user.click(target);
  await waitFor(() => expect(onOpenDetail).toHaveBeenCalledOnce());
});

it('an own company can be quoted and leave its group; shows why it cannot join a pool', async () => {
  // The owner is compared with the session's user.
  service.faults.add({ path: '/user-info/:id', status: 503 });
  const onOpenChatComposer = vi.fn<NonNullable<CompanyBasicCardProps['onOpenChatComposer']>>();
  const onOpenDetail = vi.fn<NonNullable<CompanyBasicCardProps['onOpenDetail']>>();
  const store = await show((companies) => [
    {
      company: own(companies, (company) => !!company.sea_groups?.length && !!company.outreach_agent),
      onOpenChatComposer,
      onOpenDetail,
    },
  ]);
  await user.click(await screen.findByRole('button', { name: '追问' }));
  expect(onOpenChatComposer.mock.calls[0]?.[0]).toMatchObject({ forceNewChat: true });
  expect(onOpenChatComposer.mock.calls[0]?.[0]).not.toHaveProperty('presetMessage');
  await user.click(screen.getByRole('button', { name: '更多操作' }));
  const menu = within(screen.getByRole('menu', { name: '更多操作' }));
  expect(menu.getByRole('menuitem', { name: '添加到触达池' }).getAttribute('aria-disabled')).toBe('true');
  await user.click(menu.getByRole('menuitem', { name: '退出公海' }));
  const id = onOpenChatComposer.mock.calls[0]?.[0].quotes[0]?.id;
  await waitFor(() =>
    expect(store.getState().companies.find((company) => company.id === id)?.sea_groups).toEqual([]),
  );
  // None of these presses opened the profile.
  expect(onOpenDetail).not.toHaveBeenCalled();
});

it('an unfolded row offers a tab only if its list can open one', async () => {
  await show((companies) => [
    { company: companies[0]! },
    { company: companies[1]!, onOpenDetail: () => undefined },
  ]);
  const rows = screen.getAllByRole('article');
  for (const row of rows) await user.click(within(row).getAllByRole('button')[0]!);
  await waitFor(() => expect(screen.getAllByText('公司概况')).toHaveLength(2));
  expect(rows.map((row) => !!within(row).queryByText('在标签中打开'))).toEqual([false, true]);
});

it('offers no questions without a chat, but all other actions', async () => {
  await show((companies) => [{ company: own(companies, () => true) }]);
  await user.click(await screen.findByRole('button', { name: '更多操作' }));
  const names = [...screen.getAllByRole('button'), ...screen.getAllByRole('menuitem')].map(
    (control) => control.textContent,
  );
  expect(names).toContain('添加标签');
  expect(names.filter((name) => /追问|定制开发信|补联系人/.test(name))).toEqual([]);
});

it('other users’, deleted and invalid companies offer only the possible actions', async () => {
  const onPress = vi.fn<() => void>();
  const onOpenDetail = vi.fn<() => void>();
  await show(([company]) => [
    { company: { ...(company as ProspectCompany), id: -1, display_name: 'Other', user_id: 'x' } },
    {
      company: { ...(company as ProspectCompany), id: -2, display_name: 'Deleted' },
      presentAsDeleted: true,
      openDetailOnPress: true,
      onOpenDetail,
      lifecycleAction: { kind: 'restore', onPress },
    },
    { company: { ...(company as ProspectCompany), id: -4, display_name: 'Shared' }, readOnly: true },
    // The parser never returns such a company.
    { company: { id: -3, tags: 5 } as unknown as ProspectCompany },
  ]);
  const [other, deleted, shared] = screen.getAllByRole('article') as [HTMLElement, HTMLElement, HTMLElement];
  expect(
    within(other)
      .getAllByRole('button')
      .map((button) => button.textContent),
  ).not.toContain('追问');
  expect(within(other).getByRole('button', { name: '+ 标签' })).toBeTruthy();
  await user.click(within(deleted).getByRole('button', { name: 'Deleted' }));
  expect(onOpenDetail).not.toHaveBeenCalled();
  await user.click(within(deleted).getByRole('button', { name: '恢复' }));
  expect(onPress).toHaveBeenCalledOnce();
  for (const row of [deleted, shared])
    expect(within(row).queryByRole('button', { name: /标签|分组/ })).toBeNull();
  expect(screen.getByText('这家公司的资料无法显示')).toBeTruthy();
});
