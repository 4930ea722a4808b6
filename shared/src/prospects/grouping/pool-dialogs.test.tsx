import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { readNewAssistantCompanies } from '@/outreach/new-assistant-companies';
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

/** Two companies with a mail address, one without contacts, one whose contact has no address. */
let ids: number[];
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  const mine = companiesOf(service.world, ACCOUNTS.complete.user_id);
  const contact = mine.flatMap(({ key_contact }) => key_contact).find(({ email }) => email.includes('@'))!;
  const free = mine.filter((company) => !company.outreach_agent_id && !company.deleted_at);
  const withAddress = { key_contact: [contact], email_addresses: ['a@b.example'] };
  const withoutContacts = { key_contact: [], email_addresses: [] };
  const withoutAddress = { key_contact: [{ ...contact, email: '-' }], email_addresses: [] };
  ids = [withAddress, withAddress, withoutContacts, withoutAddress].map(
    (fields, index) => Object.assign(free[index]!, structuredClone(fields)).id,
  );
});

type RenderDialog = (companies: readonly ProspectCompany[], close: () => void) => ReactNode;
/** Shows the dialog, and for each company the assistant whose pool it is in. */
function Companies({ renderDialog }: { renderDialog: RenderDialog }) {
  const companies = useCustomerContext((state) => state.companies).filter(({ id }) => ids.includes(id));
  const [isOpen, setOpen] = useState(true);
  return (
    <>
      <output>
        {ids.map((id) => companies.find((one) => one.id === id)?.outreach_agent?.name ?? '-').join(' ')}
      </output>
      {isOpen && companies.length === 4 ? renderDialog(companies, () => setOpen(false)) : null}
      <ToastComponent />
    </>
  );
}
async function open(renderDialog: RenderDialog) {
  const { container } = render(<Companies renderDialog={renderDialog} />, { wrapper: ClientStores });
  const dialog = within(await screen.findByRole('dialog'));
  return { dialog, pools: () => container.querySelector('output')?.textContent };
}
const untilClosed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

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
  await untilClosed();
  expect(pools()).toBe('Luna Luna - -');
  expect(onJoined).toHaveBeenCalledWith(expect.objectContaining({ id: 21 }), 2, ids.slice(0, 2));
  expect(service.sent('POST /mission/workflows/batch').at(-1)).toMatchObject({ company_basic_ids: [ids[1]] });
});

const openMove = (id: number | undefined) =>
  open((companies, onClose) => (
    <CompanyMoveToGroupModal
      kind="pool"
      company={companies.find((company) => company.id === id)!}
      onClose={onClose}
      onMoved={() => {}}
    />
  ));
async function openForOne(id: number | undefined) {
  const { dialog } = await openMove(id);
  return { dialog, luna: await dialog.findByRole<HTMLButtonElement>('button', { name: /Luna/ }) };
}

test('starts the outreach to a company as soon as an assistant is selected', async () => {
  const { luna } = await openForOne(ids[0]);
  await user.click(luna);
  await untilClosed();
  expect(await screen.findByText('已加入触达池并启动')).toBeTruthy();
  expect(service.sent('POST /mission/workflows/batch')).toMatchObject([
    { agent_id: 21, company_basic_ids: [ids[0]] },
  ]);
});

test('does not offer a new assistant on the screen that creates one', async () => {
  startRouter('/outreach/new');
  service.world.set(agents, []);
  const { dialog } = await openMove(ids[0]);
  expect(await dialog.findByText('暂无触达池')).toBeTruthy();
  expect(dialog.queryByText('新建触达助手')).toBeNull();
});

test('explains why a company without an address cannot join', async () => {
  const { dialog, luna } = await openForOne(ids[3]);
  expect(luna.disabled).toBe(true);
  expect(dialog.getByText('关键联系人没有邮箱，不可加入触达池')).toBeTruthy();
});

test('a user without an assistant can create one for the company from the dialog', async () => {
  startRouter('/customer');
  service.world.set(agents, []);
  const { dialog } = await open((companies, onClose) => (
    <CompanyMoveToGroupModal
      kind="pool"
      company={companies.find(({ id }) => id === ids[0])!}
      onClose={onClose}
      onMoved={() => {}}
    />
  ));
  await user.click(await dialog.findByText('新建触达助手'));
  await untilClosed();
  expect(navigation.getCurrentRoute()).toBe('/outreach/new');
  expect(readNewAssistantCompanies()).toEqual([ids[0]]);
  // The user leaves before the screen has loaded. The next assistant is for other companies.
  navigation.navigate('/chat');
  expect(readNewAssistantCompanies()).toEqual([]);
});
