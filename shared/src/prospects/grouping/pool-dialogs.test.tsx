import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { agents } from '../../../../service/agents/seed';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import type { ProspectCompany } from '../data/company';
import { useCustomerContext } from '../store/store';
import { BatchCompanyAddToGroupModal } from './joining/BatchCompanyAddToGroupModal';
import { CompanyMoveToGroupModal } from './joining/CompanyMoveToGroupModal';
import type { OutreachPoolSuccess } from './props';

const service = testService({ as: 'complete' });
const user = userEvent.setup();

/** Four companies: two with addresses, one without contacts, one whose contacts have no address. */
let ids: number[];
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  const mine = companiesOf(service.world, ACCOUNTS.complete.user_id);
  const model = mine.find(({ key_contact: [first] }) => first?.email.includes('@'))!;
  const four = mine.filter((company) => !company.outreach_agent_id && !company.deleted_at).slice(0, 4);
  const people = [1, 1, 0, 1].map((count) => structuredClone(model.key_contact.slice(0, count)));
  people[3]![0]!.email = '-';
  four.forEach((company, index) =>
    Object.assign(company, { key_contact: people[index], email_addresses: index > 1 ? [] : ['a@b.example'] }),
  );
  ids = four.map(({ id }) => id);
});

type Draw = (companies: readonly ProspectCompany[], close: () => void) => ReactNode;
function Four({ draw }: { draw: Draw }) {
  const companies = useCustomerContext((state) => state.companies).filter(({ id }) => ids.includes(id));
  const [isOpen, setOpen] = useState(true);
  return (
    <>
      <output>
        {ids.map((id) => companies.find((one) => one.id === id)?.outreach_agent?.name ?? '-').join(' ')}
      </output>
      {isOpen && companies.length === 4 ? draw(companies, () => setOpen(false)) : null}
      <ToastComponent />
    </>
  );
}
async function open(draw: Draw) {
  const { container } = render(<Four draw={draw} />, { wrapper: ClientStores });
  const dialog = within(await screen.findByRole('dialog'));
  return { dialog, pools: () => container.querySelector('output')?.textContent };
}
const isClosed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

test('adds only companies with an address; those that were not started can be retried', async () => {
  const onJoined = vi.fn<OutreachPoolSuccess>();
  const removeFault = service.faults.add({ path: '/agents', status: 500 });
  const { dialog, pools } = await open((_, onClose) => (
    <BatchCompanyAddToGroupModal
      kind="pool"
      companyIds={ids}
      onClose={onClose}
      onOutreachPoolSuccess={onJoined}
    />
  ));
  const again = await dialog.findByText('重试');
  removeFault();
  await user.click(again);
  const hint = '1 家关键联系人没有邮箱（含未解锁），1 家没有关键联系人，不可加入';
  expect(dialog.getByText(hint)).toBeTruthy();
  await user.click(await dialog.findByLabelText('Luna'));
  const items = [{ company_basic_id: ids[0], ok: true }];
  service.faults.add({ path: '/mission/workflows/batch', body: { items }, times: 1 });
  await user.click(dialog.getByText('确认加入'));
  const partly = `部分启动成功（1/2）。失败原因：启动失败。启动失败的公司已移出触达池。${hint}`;
  expect(await screen.findByText(partly)).toBeTruthy();
  expect(pools()).toBe('Luna - - -');
  expect(onJoined).not.toHaveBeenCalled();
  await user.click(dialog.getByText('确认加入'));
  await isClosed();
  expect(pools()).toBe('Luna Luna - -');
  expect(onJoined).toHaveBeenCalledWith(expect.objectContaining({ id: 21 }), 2, ids.slice(0, 2));
  expect(service.sent('POST /mission/workflows/batch').at(-1)).toMatchObject({ company_basic_ids: [ids[1]] });
});

test.each([
  [0, '已加入触达池并启动'],
  [3, null],
])('company %i joins immediately, or the dialog explains why it cannot', async (at, notice) => {
  const { dialog } = await open((companies, onClose) => (
    <CompanyMoveToGroupModal
      kind="pool"
      company={companies.find(({ id }) => id === ids[at])!}
      onClose={onClose}
      onMoved={() => {}}
    />
  ));
  const luna = await dialog.findByRole<HTMLButtonElement>('button', { name: /Luna/ });
  expect(luna.disabled).toBe(notice === null);
  if (notice === null) {
    expect(dialog.getByText('关键联系人没有邮箱，不可加入触达池')).toBeTruthy();
    return;
  }
  await user.click(luna);
  await isClosed();
  expect(await screen.findByText(notice)).toBeTruthy();
  expect(service.sent('POST /mission/workflows/batch')).toMatchObject([
    { agent_id: 21, company_basic_ids: [ids[at]] },
  ]);
});

test('a user without an assistant can create one from the dialog', async () => {
  startRouter('/customer');
  service.world.set(agents, []);
  const { dialog } = await open((companies, onClose) => (
    <CompanyMoveToGroupModal kind="pool" company={companies[0]!} onClose={onClose} onMoved={() => {}} />
  ));
  await user.click(await dialog.findByText('新建触达助手'));
  await isClosed();
  expect(navigation.getCurrentRoute()).toBe('/outreach/new');
});
