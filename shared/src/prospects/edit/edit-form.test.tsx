import { cleanup, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { companiesOf } from '../../../../service/prospects/seed';
import { ACCOUNTS } from '../../../../service/account/seed';
import { testService } from '../../../../service/testing';
import { useCustomerContext } from '../store/store';
import { ProspectCompanyEditForm } from './ProspectCompanyEditForm';

const service = testService({ as: 'complete' });
const user = userEvent.setup({ delay: null });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const COMPANY = 9021;
const PATH = `PATCH /prospect/companies/${COMPANY}`;
const stored = () => companiesOf(service.world, ACCOUNTS.complete.user_id).find(({ id }) => id === COMPANY)!;

const [onCancel, onSaved] = [vi.fn(), vi.fn()];
function Opened({ isOpen }: { isOpen: boolean }) {
  const company = useCustomerContext(({ companies }) => companies.find(({ id }) => id === COMPANY));
  return (
    <>
      {company && isOpen ? (
        <ProspectCompanyEditForm company={company} onCancel={onCancel} onSaved={onSaved} />
      ) : null}
      <ToastComponent />
    </>
  );
}
async function open() {
  vi.clearAllMocks();
  const { rerender } = render(<Opened isOpen />, { wrapper: ClientStores });
  await screen.findByText('编辑潜客资料');
  return (isOpen: boolean) => rerender(<Opened isOpen={isOpen} />);
}
const field = (name: string) => screen.getByRole<HTMLInputElement>('textbox', { name });
const save = () => user.click(screen.getByRole('button', { name: '保存' }));

test('sends nothing without changes; keeps input across screens and restarts until cancelled', async () => {
  const show = await open();
  await save();
  expect(onCancel).toHaveBeenCalledTimes(1);
  await user.type(field('地址'), '!');
  const { value } = field('地址');
  show(false);
  show(true);
  expect(field('地址').value).toBe(value);
  window.dispatchEvent(new Event('pagehide'));
  cleanup();
  await open();
  await waitFor(() => expect(field('地址').value).toBe(value));
  await user.click(screen.getByRole('button', { name: '取消' }));
  expect(field('地址').value).toBe(value.slice(0, -1));
  expect(service.sent(PATH)).toEqual([]);
});

test('does not take the focus when its tab is visible again', async () => {
  const onCancelled = vi.fn();
  function Tab({ mode }: { mode: 'visible' | 'hidden' }) {
    const company = useCustomerContext(({ companies }) => companies.find(({ id }) => id === COMPANY));
    return (
      <Activity mode={mode}>
        {company ? (
          <ProspectCompanyEditForm takesFocus company={company} onCancel={onCancelled} onSaved={onSaved} />
        ) : null}
      </Activity>
    );
  }
  const { rerender } = render(<Tab mode="visible" />, { wrapper: ClientStores });
  await screen.findByText('编辑潜客资料');
  expect(document.activeElement).toBe(field('公司名称'));
  field('地址').blur();
  field('公司名称').blur();
  rerender(<Tab mode="hidden" />);
  rerender(<Tab mode="visible" />);
  expect(document.activeElement).toBe(document.body);
});

test('keeps contacts found while the form was open', async () => {
  await open();
  const somebody = stored().key_contact[0]!;
  stored().key_contact.push({ ...somebody, contact_uid: 'late', name: 'Late Comer' });
  somebody.phone = '+49 1';
  await user.type(within(screen.getByRole('article', { name: '联系人 1' })).getByLabelText('职位'), ' II');
  await user.click(screen.getByRole('button', { name: '删除联系人 2' }));
  await user.click(screen.getByRole('button', { name: '确认删除联系人 2' }));
  await user.click(screen.getByRole('button', { name: '新增联系人' }));
  await user.keyboard('Eve');
  await save();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  expect(stored().key_contact.map(({ name }) => name.replace('Alex Morgan ', ''))).toEqual([
    '5',
    '7',
    '8',
    'Eve',
    'Late Comer',
  ]);
  expect(stored().key_contact[0]).toMatchObject({ phone: '+49 1', title: 'Category Buyer II' });
});

test('does not save and keeps the input if the newest contacts cannot be read', async () => {
  await open();
  await user.click(screen.getByRole('button', { name: '新增联系人' }));
  await user.keyboard('Eve');
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', status: 503, times: 2 });
  await save();
  expect(await screen.findByText(/没有读到最新情况/)).toBeTruthy();
  expect(service.sent(PATH)).toEqual([]);
  stored().key_contact.push({ ...stored().key_contact[0]!, contact_uid: 'late', name: 'Late Comer' });
  await save();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  const names = stored().key_contact.map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(['Eve', 'Late Comer']));
});

test('removes no contacts if a response contains none', async () => {
  await open();
  const names = stored().key_contact.map(({ name }) => name);
  await user.type(within(screen.getByRole('article', { name: '联系人 1' })).getByLabelText('职位'), ' II');
  const body = { data: { ...stored(), key_contact: null } };
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', body, times: 1 });
  await save();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  expect(stored().key_contact.map(({ name }) => name)).toEqual(names);
});

test('does not add a contact twice after a lost response', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  await open();
  const before = stored().key_contact.length;
  await user.click(screen.getByRole('button', { name: '新增联系人' }));
  await user.keyboard('Eve');
  service.faults.add({ path: '/prospect/companies/:id', method: 'PATCH', cutAfter: 0, times: 1 });
  // The company can be read before the request but not after it, so the user retries.
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', slow: 0, times: 1 });
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', status: 503, times: 4 });
  await save();
  await vi.advanceTimersByTimeAsync(7000);
  expect(await screen.findByText('网络不太好，这次没保存，再试一次')).toBeTruthy();
  await user.type(field('地址'), '!');
  service.faults.add({ path: '/prospect/companies/:id', method: 'PATCH', cutAfter: 0, times: 1 });
  await save();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  expect(stored().key_contact).toHaveLength(before + 1);
});

test('shows errors at their fields; stays open for input made while saving', async () => {
  await open();
  await user.clear(field('公司名称'));
  await user.tab();
  expect(await screen.findByText('公司名称不能为空')).toBeTruthy();
  await save();
  expect(screen.getByText('有字段没填对，检查标红的地方再保存')).toBeTruthy();
  expect(document.activeElement).toBe(field('公司名称'));
  await user.type(field('公司名称'), 'Acme');
  expect(screen.queryByRole('alert')?.textContent).toBeUndefined();

  const refusal = {
    code: 400,
    error: 'x',
    details: { fields: [{ field: 'website_url', message: '打不开' }] },
  };
  service.faults.add({
    path: '/prospect/companies/:id',
    method: 'PATCH',
    status: 400,
    body: refusal,
    times: 1,
  });
  await save();
  expect(await screen.findByText('打不开')).toBeTruthy();

  await user.click(screen.getByRole('button', { name: '新增联系人' }));
  await user.keyboard('Eve');
  const { fetch } = globalThis;
  let answerNow: (() => void) | undefined;
  const typed = new Promise<void>((resolve) => (answerNow = resolve));
  const held = vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (init?.method === 'PATCH') await typed;
    return fetch(input, init);
  });
  await save();
  await user.type(field('公司名称'), ' Ltd');
  expect(screen.getByRole('button', { name: '取消' })).toHaveProperty('disabled', true);
  answerNow?.();
  await screen.findByText(/保存期间输入的内容还没有保存/);
  held.mockRestore();
  expect(onSaved).not.toHaveBeenCalled();
  expect([stored().display_name, field('公司名称').value]).toEqual(['Acme', 'Acme Ltd']);
  await save();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  expect(service.sent(PATH).at(-1)).toEqual({ fields: { display_name: 'Acme Ltd' } });
  expect(stored().key_contact.filter(({ name }) => name === 'Eve')).toHaveLength(1);
});
