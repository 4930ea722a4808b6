import { render, screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { testService } from '../../../../service/testing';
import { createQuickFilterTag, updateQuickFilterTag } from '../data/calls/tags';
import type { ProspectTag } from '../data/tag';
import { CustomerTagManageModal } from '../grouping/manage/CustomerTagManageModal';
import { useCustomerContext } from '../store/store';
import { CustomerProspectFilterModal } from './CustomerProspectFilterModal';
import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from './model';

const service = testService({ as: 'complete' });

/** A list with its filter dialog, initially open. */
function List({ first }: { first: Partial<ProspectAdvancedFilter> }) {
  const [filter, setFilter] = useState({ ...EMPTY_PROSPECT_ADVANCED_FILTER, ...first });
  const [isOpen, setOpen] = useState(true);
  const companies = useCustomerContext((state) => state.companies);
  const tags = useCustomerContext((state) => state.tags);
  return (
    <>
      <output>{JSON.stringify(filter)}</output>
      {isOpen ? (
        <CustomerProspectFilterModal
          onClose={() => setOpen(false)}
          initialFilter={filter}
          onApply={setFilter}
          filterOptionCompanies={companies}
          availableTags={tags}
        />
      ) : null}
      <ToastComponent />
    </>
  );
}
const open = (first: Partial<ProspectAdvancedFilter> = {}) =>
  render(<List first={first} />, { wrapper: ClientStores });
const appliedFilter = () =>
  JSON.parse(document.querySelector('output')?.textContent ?? '') as ProspectAdvancedFilter;
const findNamingDialog = () => screen.findByRole('dialog', { name: '命名快捷筛选标签' });

test('can only be applied after a change; the order of options does not matter', async () => {
  open({ priorities: ['p1', 'p2'] });
  await press('重点跟进');
  expect(screen.getByRole('button', { name: '确定' })).toBeTruthy();
  await press('重点跟进');
  expect(screen.queryByRole('button', { name: '确定' })).toBeNull();
  await press('持续观察');
  await press('取消');
  expect(appliedFilter().priorities).toEqual(['p1', 'p2']);
});

test('keeps the typed name after a failure; applies the saved filter', async () => {
  open();
  await press('重点跟进');
  await press('保存为快捷筛选标签');
  const dialog = within(await findNamingDialog());
  expect(dialog.getByRole<HTMLInputElement>('textbox').value).toBe('重点跟进');
  await user.clear(dialog.getByRole('textbox'));
  await user.type(dialog.getByRole('textbox'), ' 要紧的 ');
  service.faults.add({ path: '/prospect/tags', method: 'POST', status: 500, times: 1 });
  await user.click(dialog.getByText('保存'));
  await screen.findByText(/稍后/);
  expect(dialog.getByRole<HTMLInputElement>('textbox').value).toBe(' 要紧的 ');
  await user.click(dialog.getByText('保存'));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(appliedFilter().priorities).toEqual(['p1']);
});

test('conditions that are changed while the filter is being saved stay', async () => {
  open();
  await press('重点跟进');
  await press('保存为快捷筛选标签');
  const dialog = within(await findNamingDialog());
  const release = service.hold('POST /prospect/tags');
  await user.click(dialog.getByText('保存'));
  await user.click(dialog.getByText('取消'));
  await press('持续观察');
  release();
  await screen.findByText('快捷筛选标签已保存');
  await press('确定');
  expect(appliedFilter().priorities).toEqual(['p1', 'p3']);
});

test('a saved filter cannot be changed or closed while it is being saved; a failure keeps the changes', async () => {
  await createQuickFilterTag({ name: '要紧的', sort_order: 90, filter_criteria: { priorities: ['P1'] } });
  render(<CustomerTagManageModal onClose={() => {}} />, { wrapper: ClientStores });
  await press('要紧的');
  const editor = within(await screen.findByRole('dialog', { name: '编辑快捷筛选标签' }));
  expect(editor.getByText('重点跟进').closest('button')?.getAttribute('aria-pressed')).toBe('true');
  await user.click(editor.getByText('未背调'));
  await user.type(editor.getByDisplayValue('要紧的'), '！');
  service.faults.add({ path: '/prospect/tags/:id', method: 'PUT', status: 500, times: 1 });
  const release = service.hold('PUT /prospect/tags/:id');
  await user.click(editor.getByText('保存'));
  await user.click(editor.getByText('已有报告'));
  expect(editor.getByText('已有报告').closest('button')?.getAttribute('aria-pressed')).toBe('false');
  await user.keyboard('{Escape}');
  release();
  await waitFor(() => expect(service.requests.filter(({ method }) => method === 'PUT')).toHaveLength(1));
  expect(editor.getByDisplayValue('要紧的！')).toBeTruthy();
  await waitFor(() => expect(editor.getByText<HTMLButtonElement>('保存').disabled).toBe(false));
  await user.click(editor.getByText('保存'));
  await press('要紧的！');
  expect((await screen.findByText('未背调')).closest('button')?.getAttribute('aria-pressed')).toBe('true');
});

test('renaming a saved filter keeps the conditions that another device has changed meanwhile', async () => {
  const draft = {
    name: '德国',
    sort_order: 90,
    filter_criteria: { country_codes: ['de'], priorities: ['P1'] },
  };
  const { id } = (await createQuickFilterTag(draft)).data as ProspectTag;
  render(<CustomerTagManageModal onClose={() => {}} />, { wrapper: ClientStores });
  await press('德国');
  const editor = within(await screen.findByRole('dialog', { name: '编辑快捷筛选标签' }));
  const filter_criteria = { country_codes: ['fr'], industries: ['LED', 'lamps'] };
  await updateQuickFilterTag(id, { ...draft, filter_criteria });
  await user.type(editor.getByDisplayValue('德国'), '客户');
  await user.click(editor.getByText('未背调'));
  await user.click(editor.getByText('保存'));
  await screen.findByRole('button', { name: '德国客户' });
  expect(service.sent(`PUT /prospect/tags/${id}`).at(-1)).toEqual({
    name: '德国客户',
    sort_order: 90,
    filter_criteria: { ...filter_criteria, background_checks: ['unchecked'] },
  });
});

test('the group of a saved filter can be changed', async () => {
  const draft = { name: '欧洲', sort_order: 90, filter_criteria: { sea_group_ids: [2] } };
  const { id } = (await createQuickFilterTag(draft)).data as ProspectTag;
  render(<CustomerTagManageModal onClose={() => {}} />, { wrapper: ClientStores });
  await press('欧洲');
  await press('欧洲照明');
  await press('北美渠道');
  await press('保存');
  await waitFor(() =>
    expect(service.sent(`PUT /prospect/tags/${id}`)).toMatchObject([
      { filter_criteria: { sea_group_ids: [3] } },
    ]),
  );
});

test('rejects a filter without savable conditions and lists the conditions that cannot be saved', async () => {
  open({ employeeSizes: ['51-200'] });
  await press('保存为快捷筛选标签');
  expect(within(await findNamingDialog()).getByText(/企业规模/)).toBeTruthy();
  await user.click(within(await findNamingDialog()).getByText('保存'));
  expect(await screen.findByText('请至少选择一个筛选条件')).toBeTruthy();
  expect(service.sent('POST /prospect/tags')).toEqual([]);
});
