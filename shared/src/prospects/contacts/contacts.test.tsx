import { act, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, onTestFinished, test, vi } from 'vitest';
import { STATE_UNKNOWN } from '@/core/http/read-before-action';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { betweenSessions } from '@/core/session/current-session';
import { openDraftStore } from '@/core/storage/draft-store';
import { useCreditContext } from '@/credit/store';
import { Toast, ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { separateWindows } from '@/testing/simulation/windows';
import { press } from '@/testing/user';
import { ACCOUNTS } from '../../../../service/account/seed';
import { spendPoints } from '../../../../service/credit/ledger';
import { companiesOf } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getProspectCompanyDetail } from '../data/calls/companies';
import { revealProspectContactPhone } from '../data/calls/contacts';
import { lockContacts } from '../data/contacts-lock';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { useCustomerContext } from '../store/store';
import { mailAddress, phoneOf, whatsappAddress, whatsappStateOf } from './channels';
import { formatEmailVerifiedAt } from './email-status';
import { KeyContactCard } from './KeyContactCard';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const ann: ProspectKeyContact = {
  name: 'Ann',
  title: '',
  email: '',
  email_status: 'unknown',
  email_locked: false,
};

it.each([
  [{ phone: '4155552671' }, '4155552671'],
  [{ phone: '+14155552671' }, '+1 (415) 555-2671'],
  [{ phone: '+14155552671', phone_raw: '415 555 2671' }, '415 555 2671'],
  [{ phone: '+1 415 555 2671 ext. 12' }, '+1 415 555 2671 ext. 12'],
  [{ phone: '+44 (0)20 7946 0958' }, '+44 (0)20 7946 0958'],
  [{ phone_raw: '415 555 2671' }, ''],
  [{ phone: '-' }, ''],
])('displays the number of %j as "%s"', (more, shown) => {
  const { phone, displayPhone } = phoneOf({ ...ann, ...more });
  expect(phone && displayPhone).toBe(shown);
});

it.each([
  [{}, undefined],
  [{ whatsapp: '+1 415', whatsapp_status: 'invalid' }, 'confirmed'],
  [{ whatsapp_status: ' VALID' }, 'confirmed'],
  [{ whatsapp_status: 'INVALID' }, 'not_registered'],
  [{ whatsapp_status: 'later' }, 'unknown'],
])('the WhatsApp state of %j is %s', (more, state) =>
  expect(whatsappStateOf({ ...ann, ...more })).toBe(state),
);

it('links contain only the number or address', () => {
  expect(mailAddress('a.b@c.example')).toBe('mailto:a.b@c.example');
  expect(mailAddress('a@b.example?bcc=x@y.example&body=hi')).not.toMatch(/[?&=]/);
  expect(mailAddress('cut \uD83D@b.example')).toMatch(/^mailto:cut.*@b\.example$/);
});

it.each([
  ['+1 (415) 555-2671', '', '14155552671'],
  ['0044 (0)7911 123456', '', '447911123456'],
  ['0171 2345678', '+49 30 901820', '491712345678'],
  ['(415) 555-2671', '+1 415 555 2671', '14155552671'],
  ['49 171 2345678', '+49 30 901820', '491712345678'],
  ['微信同号 138 0013 8000', '+86 13800138000', '8613800138000'],
  ['https://wa.me/14155552671', '', '14155552671'],
])(
  'the WhatsApp account "%s" of a contact with the phone "%s" has the number %s',
  (whatsapp, phone, number) => expect(whatsappAddress({ whatsapp, phone })).toBe(`https://wa.me/${number}`),
);

it('formats verification times in local time and keeps other text', () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  expect(formatEmailVerifiedAt('2025-03-07T01:02:03.456789')).toBe('2025-3-7 09:02');
  expect(formatEmailVerifiedAt('2025-03-07T09:02:03+08:00')).toBe('2025-3-7 09:02');
  expect(formatEmailVerifiedAt('last week')).toBe('last week');
  vi.unstubAllEnvs();
});

const COMPANY = 9021;

/** A contact whose company is read again when the card requests it, and the user's points. */
function Person({ name }: { name: string }) {
  const company = useCustomerContext(({ companies }) => companies.find(({ id }) => id === COMPANY));
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  const contact = normalizeCompanyKeyContactList(company?.key_contact).find((one) => one.name === name);
  return (
    <>
      <output>{useCreditContext(({ credit }) => credit)}</output>
      {contact ? (
        <KeyContactCard
          contact={contact}
          surfaceBackground=""
          companyBasicId={COMPANY}
          canUnlock
          onUnlocked={() => void refresh(COMPANY)}
          onOpenEmailVerificationGuide={() => undefined}
        />
      ) : null}
      <ToastComponent />
    </>
  );
}
async function show(name: string) {
  const view = render(<Person name={name} />, { wrapper: ClientStores });
  await screen.findByText(name);
  const points = () => Number(view.container.querySelector('output')?.textContent);
  await waitFor(() => expect(points()).toBeGreaterThan(0));
  return { ...view, points };
}
const orders = () => service.sent(`POST /prospect/companies/${COMPANY}/contact-phone`);

const storedCompany = () =>
  companiesOf(service.world, ACCOUNTS.complete.user_id).find(({ id }) => id === COMPANY)!;
const storedContact = (name: string) => storedCompany().key_contact.find((person) => person.name === name)!;

const verifiedAt = () => screen.getByText(/^上次验证时间/).textContent;
test('searches and verifies an address and updates the points', async () => {
  // Several contacts may have the same name.
  storedContact('Alex Morgan 5').person_id = 'p5';
  const { points } = await show('Alex Morgan 5');
  const before = points();
  // Visible although the company cannot be read again.
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', status: 500 });
  const search = await screen.findByRole('button', { name: /^使用其他付费数据源搜索邮箱/ });
  // Another press before the button is disabled.
  act(() => [search, search].forEach((button) => button.click()));
  expect(await screen.findByText('联系人邮箱已解锁')).toBeTruthy();
  expect(await screen.findByText(/^alex\.morgan.*@/)).toBeTruthy();
  await waitFor(() => expect(points()).toBe(before - 10));
  const found = verifiedAt();
  service.clock.advance(60_000);
  await press(/^重新验证/);
  expect(await screen.findByText('邮箱验证已更新')).toBeTruthy();
  expect(verifiedAt()).not.toBe(found);
  await waitFor(() => expect(points()).toBe(before - 11));
  for (const request of ['unlock-contact', 'verify-contact-email'])
    expect(service.sent(`POST /prospect/companies/${COMPANY}/${request}`)).toMatchObject([
      { person_id: 'p5' },
    ]);
});

test.each([
  ['was lost', { cutAfter: 0 }],
  ['is empty', { afterwards: true, body: { data: null } }],
  ['lacks the contacts', { afterwards: true, body: { data: { id: COMPANY } } }],
])('does not charge twice when the response %s', async (_, fault) => {
  const { points } = await show('Alex Morgan 5');
  const before = points();
  const lose = (request: string) =>
    service.faults.add({ path: `/prospect/companies/:id/${request}`, ...fault, times: 1 });
  lose('unlock-contact');
  await press(/^使用其他付费数据源搜索邮箱/);
  expect(await screen.findByText('联系人邮箱已解锁')).toBeTruthy();
  service.clock.advance(1000);
  lose('verify-contact-email');
  await press(/^重新验证/);
  expect(await screen.findByText('邮箱验证已更新')).toBeTruthy();
  await waitFor(() => expect(points()).toBe(before - 11));
});

test('waits for a search that continues after a reload and does not offer another one', async () => {
  const { unmount } = await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/unlock-contact', slow: 50_000, times: 1 });
  await press(/^使用其他付费数据源搜索邮箱/);
  unmount();
  await show('Alex Morgan 5');
  await waitFor(() => expect(screen.getByRole('article').textContent).toContain('搜索中'));
  await act(() => vi.advanceTimersByTimeAsync(55_000));
  expect(await screen.findByText(/^alex\.morgan.*@/)).toBeTruthy();
  expect(service.sent(`POST /prospect/companies/${COMPANY}/unlock-contact`)).toHaveLength(1);
});

async function signOutAndIn() {
  await betweenSessions(async () => undefined);
  service.signIn('complete');
}
test.each([
  ['a reload', async () => undefined],
  ['signing out and in', signOutAndIn],
])('waits for a verification that continues after %s and does not offer another one', async (_, leave) => {
  const { unmount } = await show('Alex Morgan 6');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/verify-contact-email', slow: 20_000, times: 1 });
  await press(/^重新验证/);
  await leave();
  unmount();
  await show('Alex Morgan 6');
  const again = screen.getByRole<HTMLButtonElement>('button', { name: /^重新验证/ });
  await waitFor(() => expect(again.disabled).toBe(true));
  await act(() => vi.advanceTimersByTimeAsync(25_000));
  expect(await screen.findByText('邮箱验证已更新')).toBeTruthy();
  expect(again.disabled).toBe(false);
  expect(service.sent(`POST /prospect/companies/${COMPANY}/verify-contact-email`)).toHaveLength(1);
});

test('reports a verification that ended while the client was closed', async () => {
  const { unmount } = await show('Alex Morgan 6');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/verify-contact-email', slow: 20_000, times: 1 });
  await press(/^重新验证/);
  await signOutAndIn();
  unmount();
  await vi.advanceTimersByTimeAsync(25_000);
  await show('Alex Morgan 6');
  expect(await screen.findByText('邮箱验证已更新')).toBeTruthy();
});

test('waits for a search that continues after the connection broke', async () => {
  await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/unlock-contact', offline: true, times: 1 });
  await press(/^使用其他付费数据源搜索邮箱/);
  expect(await screen.findByText(/^网络|稍后重试$/)).toBeTruthy();
  await waitFor(() => expect(screen.getByRole('article').textContent).toContain('搜索中'));
  storedContact('Alex Morgan 5').email = 'alex@found.example';
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(await screen.findByText('alex@found.example')).toBeTruthy();
});

test('offers a search again soon if the connection broke before it reached the service', async () => {
  const { points } = await show('Alex Morgan 5');
  const before = points();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/unlock-contact', offline: true, times: 1 });
  await press(/^使用其他付费数据源搜索邮箱/);
  await waitFor(() => expect(screen.getByRole('article').textContent).toContain('搜索中'));
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  expect(screen.queryByText('联系人邮箱已解锁')).toBeNull();
  await press(/^使用其他付费数据源搜索邮箱/);
  expect(await screen.findByText('联系人邮箱已解锁')).toBeTruthy();
  await waitFor(() => expect(points()).toBe(before - 10));
});

test.each([
  ['unlock-contact', /^使用其他付费数据源搜索邮箱/],
  ['contact-phone', /^获取手机号/],
])('sends no second %s while the contact cannot be read, and says so', async (request, button) => {
  await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: `/prospect/companies/:id/${request}`, cutAfter: 0, times: 1 });
  service.faults.add({ path: '/prospect/companies/:id', method: 'GET', status: 502 });
  await press(button);
  for (let seconds = 0; seconds < 60; seconds += 5) await act(() => vi.advanceTimersByTimeAsync(5000));
  service.clock.advance(600_000);
  await press(button);
  for (let seconds = 0; seconds < 130 && !screen.queryByText(STATE_UNKNOWN.error); seconds += 5)
    await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(screen.queryByText(STATE_UNKNOWN.error)).toBeTruthy();
  expect(service.sent(`POST /prospect/companies/${COMPANY}/${request}`)).toHaveLength(1);
});

test('searches only after the contacts were saved, as the save would overwrite the address', async () => {
  await show('Alex Morgan 5');
  onTestFinished(separateWindows());
  const endSave = lockContacts(COMPANY);
  await press(/^使用其他付费数据源搜索邮箱/);
  await getProspectCompanyDetail(COMPANY);
  expect(service.sent(`POST /prospect/companies/${COMPANY}/unlock-contact`)).toEqual([]);
  endSave();
  expect(await screen.findByText('联系人邮箱已解锁')).toBeTruthy();
});

test('reports no address if the contact was removed during the search', async () => {
  await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const fault = { status: 502, error: 'Bad Gateway', times: 1 };
  service.faults.add({ path: '/prospect/companies/:id/unlock-contact', ...fault });
  await press(/^使用其他付费数据源搜索邮箱/);
  await screen.findByText(/^网络|稍后重试$/);
  // Another one with the same name stays.
  Object.assign(storedContact('Alex Morgan 5'), { contact_uid: 'other', email: 'other@found.example' });
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(await screen.findByText('未找到邮箱')).toBeTruthy();
});

test('awaits a search from another window instead of starting another one', async () => {
  await show('Alex Morgan 5');
  const person = storedContact('Alex Morgan 5');
  unansweredRequests.beginOne('email_search', `${COMPANY} ${person.contact_uid}`);
  person.email = 'alex@found.example';
  await press(/^使用其他付费数据源搜索邮箱/);
  expect(await screen.findByText('alex@found.example')).toBeTruthy();
  await act(() => new Promise((done) => setTimeout(done, 50)));
  expect(service.sent(`POST /prospect/companies/${COMPANY}/unlock-contact`)).toEqual([]);
});

test('searches after a search from another window has brought nothing', async () => {
  await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  unansweredRequests.beginOne('email_search', `${COMPANY} ${storedContact('Alex Morgan 5').contact_uid}`);
  await press(/^使用其他付费数据源搜索邮箱/);
  await act(() => vi.advanceTimersByTimeAsync(150_000));
  expect(await screen.findByText(/^alex\.morgan.*@/)).toBeTruthy();
});

test('searches nothing for a user who has left while a search from another window was awaited', async () => {
  const { unmount } = await show('Alex Morgan 5');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  unansweredRequests.beginOne('email_search', `${COMPANY} ${storedContact('Alex Morgan 5').contact_uid}`);
  await press(/^使用其他付费数据源搜索邮箱/);
  unmount();
  await vi.advanceTimersByTimeAsync(150_000);
  expect(service.sent(`POST /prospect/companies/${COMPANY}/unlock-contact`)).toEqual([]);
});

test('waits for a verification that continues after the connection broke', async () => {
  await show('Alex Morgan 5');
  await press(/^使用其他付费数据源搜索邮箱/);
  await screen.findByText('联系人邮箱已解锁');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/prospect/companies/:id/verify-contact-email', offline: true, times: 1 });
  await press(/^重新验证/);
  expect(await screen.findByText(/^网络|稍后重试$/)).toBeTruthy();
  const again = screen.getByRole<HTMLButtonElement>('button', { name: /^重新验证/ });
  await waitFor(() => expect(again.disabled).toBe(true));
  storedContact('Alex Morgan 5').email_verified_at = '2030-01-01T00:00:00Z';
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(await screen.findByText('邮箱验证已更新')).toBeTruthy();
});

test('reports an unsuccessful search, does not charge it and does not offer it again', async () => {
  const { points } = await show('Alex Morgan 7');
  const before = points();
  const key_contact = [{ contact_uid: 's7', name: 'Alex Morgan 7', email: '' }];
  service.faults.add({
    path: '/prospect/companies/:id/unlock-contact',
    body: { data: { id: COMPANY, key_contact } },
    times: 1,
  });
  await press(/^使用其他付费数据源搜索邮箱/);
  // In a notice, not in the card.
  expect((await screen.findByText('未找到邮箱')).closest('article')).toBeNull();
  await press(/^使用其他付费数据源搜索邮箱/);
  expect(await screen.findByText('未找到该联系人的邮箱')).toBeTruthy();
  await waitFor(() => expect(screen.getByRole('article').textContent).toContain('未找到邮箱'));
  expect(points()).toBe(before);
});

test('orders a number once and charges the points in the response', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { points, unmount } = await show('Alex Morgan 5');
  const before = points();
  await press(/^获取手机号/);
  await screen.findByText('正在获取手机号，稍等一下');
  for (let asked = 2; asked <= 5; asked += 1) {
    await act(() => vi.advanceTimersByTimeAsync(4000));
    await waitFor(() => expect(orders()).toHaveLength(asked));
  }
  expect(await screen.findByText('手机号仍在获取中，请稍后再看')).toBeTruthy();
  await act(() => vi.advanceTimersByTimeAsync(9000));
  expect(orders()).toHaveLength(5);

  await press(/^获取手机号/);
  await waitFor(() => expect(orders()).toHaveLength(6));
  const [first, ...later] = orders() as { request_id?: string }[];
  expect(first?.request_id).toBeUndefined();
  expect(new Set(later.map(({ request_id }) => request_id)).size).toBe(1);
  expect(later[0]?.request_id).toBeTruthy();
  // After a restart the order is the same.
  window.dispatchEvent(new Event('pagehide'));
  expect(Object.values(localStorage).join(' ')).toContain(later[0]?.request_id);

  service.clock.advance(7000);
  await act(() => vi.advanceTimersByTimeAsync(4000));
  expect(await screen.findByText('手机号已更新，扣 50 小鱼干')).toBeTruthy();
  await waitFor(() => expect(points()).toBe(before - 50));
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
  unmount();
});

test('keeps a pending phone order when an address is found', async () => {
  storedContact('Alex Morgan 5').contact_uid = '';
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  await show('Alex Morgan 5');
  await press(/^获取手机号/);
  await screen.findByText('正在获取手机号，稍等一下');
  await press(/^使用其他付费数据源搜索邮箱/);
  await screen.findByText(/^alex\.morgan.*@/);
  await act(() => vi.advanceTimersByTimeAsync(4000));
  await waitFor(() => expect(orders()).toHaveLength(2));
  expect(orders()[1]).toHaveProperty('request_id', expect.stringContaining('phone-'));
});

test.each([{ cutAfter: 0 }, { afterwards: true, status: 500 }])(
  'waits for the number after the response %j and does not order it again',
  async (fault) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    const { points } = await show('Alex Morgan 5');
    const before = points();
    service.faults.add({ path: '/prospect/companies/:id/contact-phone', ...fault, times: 1 });
    await press(/^获取手机号/);
    expect(await screen.findByText(/正在确认/)).toBeTruthy();
    expect(screen.queryByRole('button', { name: /^获取手机号/, busy: false })).toBeNull();
    service.clock.advance(7000);
    await act(() => vi.advanceTimersByTimeAsync(4000));
    expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
    await waitFor(() => expect(points()).toBe(before - 50));
    expect(orders()).toHaveLength(1);
    expect(screen.getByText('手机号已更新')).toBeTruthy();
  },
);

test.each([
  [429, '操作太频繁'],
  [401, /重新登录/],
])(
  'shows the refusal %i at once; the next press looks for the number and orders it without waiting',
  async (status, reason) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    await show('Alex Morgan 5');
    const refusal = { path: '/prospect/companies/:id/contact-phone', status, error: '操作太频繁', times: 1 };
    service.faults.add(refusal);
    const looks = () => service.sent(`GET /prospect/companies/${COMPANY}`).length;
    const before = looks();
    await press(/^获取手机号/);
    expect(await screen.findByText(reason)).toBeTruthy();
    expect(looks()).toBe(before);
    service.signIn('complete');
    service.faults.add({ ...refusal, afterwards: true });
    await press(/^获取手机号/);
    await waitFor(() => expect(orders()).toHaveLength(2));
    expect(looks()).toBe(before + 1);
    service.signIn('complete');
    service.clock.advance(7000);
    await press(/^获取手机号/);
    expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
    expect(orders()).toHaveLength(2);
  },
);

test.each([
  ['while the next press waits for it', 0, 7000],
  ['long before the next press', 600_000, 0],
])('does not order a number again that arrives %s', async (_, beforePress, afterPress) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  await show('Alex Morgan 5');
  service.faults.add({ path: '/prospect/companies/:id/contact-phone', cutAfter: 0, times: 1 });
  await press(/^获取手机号/);
  await screen.findByText(/正在确认/);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  service.clock.advance(beforePress);
  await press(/^获取手机号/);
  await act(() => vi.advanceTimersByTimeAsync(40_000));
  service.clock.advance(afterPress);
  await act(() => vi.advanceTimersByTimeAsync(4000));
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
  expect(orders()).toHaveLength(1);
});

test.each([
  ['starts another order after', { status: 503, code: 50026 }, /^手机号揭示服务未授权/],
  ['continues the order after', { status: 409, error: '暂时无法处理' }, '暂时无法处理'],
])('%s its refusal with %j', async (next, refusal, reason) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  await show('Alex Morgan 5');
  await press(/^获取手机号/);
  await screen.findByText('正在获取手机号，稍等一下');
  service.faults.add({ path: '/prospect/companies/:id/contact-phone', ...refusal, times: 1 });
  await act(() => vi.advanceTimersByTimeAsync(4000));
  await screen.findByText(reason);
  await press(/^获取手机号/);
  await waitFor(() => expect(orders()).toHaveLength(3));
  const isContinued = 'request_id' in (orders()[2] as object);
  expect(isContinued).toBe(next.startsWith('continues'));
  service.clock.advance(7000);
  await act(() => vi.advanceTimersByTimeAsync(4000));
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
});

test('orders nothing for a user who has left while an earlier order was awaited', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { unmount } = await show('Alex Morgan 5');
  service.faults.add({ path: '/prospect/companies/:id/contact-phone', offline: true, times: 1 });
  await press(/^获取手机号/);
  await screen.findByText(/正在确认/);
  for (let look = 1; look <= 20; look += 1) await act(() => vi.advanceTimersByTimeAsync(4000));
  await press(/^获取手机号/);
  unmount();
  await vi.advanceTimersByTimeAsync(150_000);
  expect(orders()).toHaveLength(1);
});

test('shows no late failure of an order on the page to which the user has gone', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { unmount } = await show('Alex Morgan 5');
  service.faults.add({ path: '/prospect/companies/:id/contact-phone', offline: true, times: 1 });
  await press(/^获取手机号/);
  await screen.findByText(/正在确认/);
  const notice = vi.spyOn(Toast, 'show');
  unmount();
  for (let look = 1; look <= 20; look += 1) await vi.advanceTimersByTimeAsync(4000);
  expect(notice.mock.calls.filter(([{ type }]) => type === 'error')).toEqual([]);
});

test('does not order a number again that arrives with the company between two requests', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { points } = await show('Alex Morgan 5');
  const before = points();
  await press(/^获取手机号/);
  await screen.findByText('正在获取手机号，稍等一下');
  service.clock.advance(7000);
  act(() => emitCrossPlatformEvent('customer:refreshCompanyBasic', { id: COMPANY }));
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
  await act(() => vi.advanceTimersByTimeAsync(9000));
  await waitFor(() => expect(points()).toBe(before - 50));
  expect(orders()).toHaveLength(1);
});

test('does not order a number again that an earlier version has ordered', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const name = 'Alex Morgan 5';
  const { user_id } = ACCOUNTS.complete;
  const { contact_uid } = storedContact(name);
  await show(name);
  await revealProspectContactPhone(COMPANY, { name });
  await openDraftStore({ prefix: `phone_${user_id}_` }).change(
    `${COMPANY} ${contact_uid}`,
    undefined,
    'unanswered',
  );
  service.clock.advance(7000);
  await press(/^获取手机号/);
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
  expect(orders()).toHaveLength(1);
});

test('stops polling when the card is closed; shows the reason for a refusal', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { unmount } = await show('Alex Morgan 5');
  await press(/^获取手机号/);
  await screen.findByText('正在获取手机号，稍等一下');
  unmount();
  await vi.advanceTimersByTimeAsync(9000);
  expect(orders()).toHaveLength(1);

  // The number arrives with the company's record and ends the order.
  service.clock.advance(7000);
  const back = await show('Alex Morgan 5');
  expect(await screen.findByRole('button', { name: '复制手机号' })).toBeTruthy();
  back.unmount();

  const { points } = await show('Alex Morgan 6');
  await press(/^获取手机号/);
  expect(await screen.findByText('该联系人没有公开直拨数据，可以换下一位')).toBeTruthy();
  // The points were spent on another device.
  const { user_id } = ACCOUNTS.complete;
  spendPoints(service.world, { user_id, operation: '获取联系人', points: points() });
  service.faults.add({ path: '/prospect/companies/:id/contact-phone', status: 402, code: 40001, times: 1 });
  await press(/^获取手机号/);
  expect(await screen.findByText('小鱼干不足，充值后再获取手机号')).toBeTruthy();
  await waitFor(() => expect(points()).toBe(0));
});

test('shows in the card whether a number is registered with WhatsApp', async () => {
  await show('Alex Morgan 7');
  service.faults.add({ path: '/prospect/companies/:id/contact-whatsapp', code: 50025, times: 1 });
  await press(/^验证 WhatsApp/);
  expect(await screen.findByText('校验服务暂时不可用，稍后再试')).toBeTruthy();
  await press(/^验证 WhatsApp/);
  expect(await screen.findByText('这个号码未注册 WhatsApp')).toBeTruthy();
  expect(await screen.findByText(/^该号码未注册 WhatsApp · /)).toBeTruthy();
});
