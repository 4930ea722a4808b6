import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../service/testing';
import { batchBindProspectCompanyTags } from '../data/calls/companies';
import { createProspectTag } from '../data/calls/tags';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { useCustomerContext } from '../store/store';
import { BatchCompanyAddToGroupModal } from './joining/BatchCompanyAddToGroupModal';
import { BatchCompanyTagAddModal } from './tagging/BatchCompanyTagAddModal';
import { CompanyMoveToGroupModal } from './joining/CompanyMoveToGroupModal';
import { CompanyTagAssignmentModal } from './tagging/CompanyTagAssignmentModal';
import { CustomerSeaGroupManageModal } from './manage/CustomerSeaGroupManageModal';
import { CustomerTagManageModal } from './manage/CustomerTagManageModal';

const service = testService({ as: 'complete' });
const user = userEvent.setup();
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());
/** Changes of tags must be visible even if the list of tags cannot be read again. */
const failNextTagList = () =>
  service.faults.add({ path: '/prospect/tags', method: 'GET', status: 500, times: 1 });

type Draw = (companies: readonly ProspectCompany[], close: () => void) => ReactNode;

/** Lists the tags and groups of three companies, below them the dialog. */
function CompaniesWithDialog({ draw }: { draw: Draw }) {
  const companies = useCustomerContext((state) => state.companies).slice(0, 3);
  const [isOpen, setOpen] = useState(true);
  return (
    <>
      {companies.map(({ id, tags, sea_groups }) => (
        <p key={id}>{[...(tags ?? []), ...(sea_groups ?? [])].map(({ name }) => name).join(' ') || '-'}</p>
      ))}
      {isOpen && companies.length ? draw(companies, () => setOpen(false)) : null}
      <ToastComponent />
    </>
  );
}
async function open(draw: Draw) {
  const { container } = render(<CompaniesWithDialog draw={draw} />, { wrapper: ClientStores });
  const dialog = within(await screen.findByRole('dialog'));
  return { dialog, rows: () => [...container.querySelectorAll('p')].map((row) => row.textContent) };
}
const waitUntilClosed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
const idsOf = (companies: readonly ProspectCompany[]) => companies.map(({ id }) => id);

test('keeps the selection when a tag is created or saving fails', async () => {
  const { dialog, rows } = await open(([company], onClose) => (
    <CompanyTagAssignmentModal company={company!} onClose={onClose} />
  ));
  const before = rows()[0];
  await user.click(await dialog.findByLabelText('已成交'));
  await user.click(dialog.getByText('创建新标签'));
  failNextTagList();
  await user.type(await screen.findByPlaceholderText('标签名称'), ' 展会二 {Enter}');
  await waitFor(() => expect(dialog.getByLabelText<HTMLInputElement>('展会二').checked).toBe(true));
  service.faults.add({ path: '/prospect/companies/:id/tags', status: 500, times: 1 });
  await user.click(dialog.getByText('确认'));
  await dialog.findByRole('alert');
  expect(rows()[0]).toBe(before);
  await user.click(dialog.getByText('确认'));
  await waitUntilClosed();
  expect(rows()[0]).toContain('已成交 展会二');
});

test('keeps a tag that another window added meanwhile', async () => {
  let id = 0;
  const { dialog, rows } = await open(([company], onClose) => {
    id = company!.id;
    return <CompanyTagAssignmentModal company={company!} onClose={onClose} />;
  });
  await user.click(await dialog.findByLabelText('已成交'));
  const { data: tag } = await createProspectTag({ name: '手机上加的', sort_order: 90 });
  await batchBindProspectCompanyTags({ company_basic_ids: [id], company_tag_ids: [(tag as ProspectTag).id] });
  await user.click(dialog.getByText('确认'));
  await waitUntilClosed();
  expect(rows()[0]).toContain('已成交');
  expect(rows()[0]).toContain('手机上加的');
});

test('keeps a company’s tags if a response does not contain them', async () => {
  let tagged: ProspectCompany | undefined;
  const { dialog } = await open((companies, onClose) => {
    tagged = companies.find(({ tags }) => tags?.length);
    return <CompanyTagAssignmentModal company={tagged!} onClose={onClose} />;
  });
  const { id, tags } = tagged!;
  const other = dialog.getAllByRole<HTMLInputElement>('checkbox').find(({ checked }) => !checked)!;
  await user.click(other);
  const path = '/prospect/companies/:id';
  service.faults.add({ path, method: 'GET', body: { data: { id, tags: null } }, times: 1 });
  await user.click(dialog.getByText('确认'));
  await waitUntilClosed();
  expect(service.sent(`PUT /prospect/companies/${id}/tags`)).toMatchObject([
    { company_tag_ids: expect.arrayContaining(tags!.map((tag) => tag.id)) },
  ]);
});

test.each(['/prospect/companies/:id', '/prospect/tags'])(
  'does not replace tags while %s cannot be read',
  async (path) => {
    const { dialog, rows } = await open(([company], onClose) => (
      <CompanyTagAssignmentModal company={company!} onClose={onClose} />
    ));
    await user.click(await dialog.findByLabelText('已成交'));
    const removeFault = service.faults.add({ path, method: 'GET', status: 503 });
    await user.click(dialog.getByText('确认'));
    expect(await dialog.findByText(/没有读到最新情况/)).toBeTruthy();
    expect(rows()[0]).not.toContain('已成交');
    removeFault();
    await user.click(dialog.getByText('确认'));
    await waitUntilClosed();
    expect(rows()[0]).toContain('已成交');
  },
);

test('adds a tag to several companies', async () => {
  const { dialog, rows } = await open((companies, onClose) => (
    <BatchCompanyTagAddModal companyIds={idsOf(companies)} onClose={onClose} />
  ));
  await user.click(await dialog.findByLabelText('展会认识'));
  await user.click(dialog.getByText('确认添加'));
  await waitUntilClosed();
  expect(rows().every((row) => row?.includes('展会认识'))).toBe(true);
});

test('reports tagged companies to the list even if the dialog was closed meanwhile', async () => {
  const onSuccess = vi.fn();
  const { dialog } = await open((companies, onClose) => (
    <BatchCompanyTagAddModal companyIds={idsOf(companies)} onClose={onClose} onSuccess={onSuccess} />
  ));
  const release = service.hold('POST /prospect/companies/batch/tags');
  await user.click(await dialog.findByLabelText('展会认识'));
  await user.click(dialog.getByText('确认添加'));
  await user.keyboard('{Escape}');
  await waitUntilClosed();
  expect(onSuccess).not.toHaveBeenCalled();
  release();
  await waitFor(() => expect(onSuccess).toHaveBeenCalledOnce());
});

test.each<[string, string, string, Draw]>([
  [
    'of one company',
    '确认',
    'PUT /prospect/companies/:id/tags',
    ([company], onClose) => <CompanyTagAssignmentModal company={company!} onClose={onClose} />,
  ],
  [
    'of several',
    '确认添加',
    'POST /prospect/companies/batch/tags',
    (all, onClose) => <BatchCompanyTagAddModal companyIds={idsOf(all)} onClose={onClose} />,
  ],
])('reports a refusal after the dialog for tags %s was closed', async (_, confirm, request, draw) => {
  const { dialog } = await open(draw);
  service.faults.add({ path: request.split(' ')[1]!, status: 500 });
  const release = service.hold(request);
  await user.click(await dialog.findByLabelText('已成交'));
  await user.click(dialog.getByText(confirm));
  await user.keyboard('{Escape}');
  await waitUntilClosed();
  release();
  expect(await screen.findByText(/服务暂时不可用|标签没有加上/)).toBeTruthy();
});

test('renames or deletes a tag on all its companies', async () => {
  const { dialog, rows } = await open((_, onClose) => <CustomerTagManageModal onClose={onClose} />);
  expect(rows()).toContain('已寄样 等待报价');
  await user.click(await dialog.findByRole('button', { name: '等待报价' }));
  const field = await screen.findByPlaceholderText('标签名称');
  await user.clear(field);
  failNextTagList();
  await user.type(field, '问过价{Enter}');
  await waitFor(() => expect(rows()).toContain('已寄样 问过价'));
  await user.click(await dialog.findByRole('button', { name: '删除问过价' }));
  service.faults.add({ path: '/prospect/tags/:id', method: 'DELETE', status: 500, times: 1 });
  await user.click(screen.getByText('删除'));
  await screen.findByRole('alert');
  expect(rows()).toContain('已寄样 问过价');
  failNextTagList();
  await user.click(screen.getByText('删除'));
  await waitFor(() => expect(screen.queryByText('删除标签')).toBeNull());
  expect(dialog.queryByText('问过价')).toBeNull();
  expect(rows()).toContain('已寄样');
});

test('does not show groups that failed to load as an empty list', async () => {
  service.faults.add({ path: '/prospect/sea-groups', status: 500, times: 1 });
  const { dialog } = await open((_, onClose) => <CustomerSeaGroupManageModal onClose={onClose} />);
  await user.click(await dialog.findByText('重试'));
  expect(dialog.queryByText('暂无公海分组')).toBeNull();
  expect(await dialog.findByRole('button', { name: /北美渠道/ })).toBeTruthy();
});

test('renames a group on its companies', async () => {
  const { dialog, rows } = await open((_, onClose) => <CustomerSeaGroupManageModal onClose={onClose} />);
  expect(rows()).toContain('北美渠道');
  await user.click(await dialog.findByRole('button', { name: /北美渠道/ }));
  const field = await screen.findByPlaceholderText('分组名称');
  await user.clear(field);
  await user.type(field, '换了名字{Enter}');
  await waitFor(() => expect(rows()).toContain('换了名字'));
  expect(await dialog.findByRole('button', { name: /换了名字/ })).toBeTruthy();
});

function MoveDialog({ company, onClose }: { company: ProspectCompany; onClose: () => void }) {
  const patch = useCustomerContext((state) => state.patchCompany);
  return (
    <CompanyMoveToGroupModal
      company={company}
      kind="sea"
      onClose={onClose}
      onMoved={(part) => patch(company.id, part)}
    />
  );
}

test('a company joins a group immediately and leaves it without closing the dialog', async () => {
  const { dialog, rows } = await open(([company], onClose) => (
    <MoveDialog company={company!} onClose={onClose} />
  ));
  const leave = await dialog.findByText('退出当前公海');
  await user.click(leave);
  await waitFor(() => expect(dialog.queryByText('退出当前公海')).toBeNull());
  await user.click(dialog.getByRole('button', { name: '明年再联系' }));
  await waitUntilClosed();
  expect(rows()[0]).toContain('明年再联系');
  expect(await screen.findByText('已加入「明年再联系」')).toBeTruthy();
});

test('several companies join a group; a refusal keeps the selection', async () => {
  const onJoined = vi.fn<(group: { name: string }) => void>();
  const { dialog } = await open((companies, onClose) => (
    <BatchCompanyAddToGroupModal
      kind="sea"
      companyIds={idsOf(companies)}
      onClose={onClose}
      onSeaGroupSuccess={onJoined}
    />
  ));
  await user.click(await dialog.findByLabelText('明年再联系'));
  service.faults.add({ path: '/prospect/sea-groups/:id/members', status: 500, times: 1 });
  await user.click(dialog.getByText('确认加入'));
  await waitFor(() => expect(dialog.getByText<HTMLButtonElement>('确认加入').disabled).toBe(false));
  expect(dialog.getByLabelText<HTMLInputElement>('明年再联系').checked).toBe(true);
  await user.click(dialog.getByText('确认加入'));
  await waitUntilClosed();
  expect(onJoined.mock.calls[0]?.[0]).toMatchObject({ name: '明年再联系', member_count: 3 });
});
