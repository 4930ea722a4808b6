import { act, fireEvent, render } from '@testing-library/react';
import { useEffect } from 'react';
import type { StoreApi } from 'zustand';
import { ClientStores } from '@/testing/client-stores';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pressInFront } from '@/testing/simulation/screen';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { simulateClient } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../service/account/seed';
import { realClock } from '../../../service/core/clock';
import { EMPTY_CONTACT } from '../../../service/prospects/records';
import { companies, companiesOf } from '../../../service/prospects/seed';
import { testService } from '../../../service/testing';
import { CompanyBasicDetail } from './profile/CompanyBasicDetail';
import { useCustomerStore, type CustomerContextValue } from './store/store';
import { useCompany } from './store/use-company';

const service = testService({ as: 'complete', clock: realClock() });
const { user_id: USER } = ACCOUNTS.complete;
/** Texts of the company and of its first contact that the user and a colleague change. */
const FIELDS = { 地址: 'location', 公司电话: 'phone', 职位: 'title' } as const;
type Label = keyof typeof FIELDS;
const LABELS = Object.keys(FIELDS) as Label[];

const contact = (contact_uid: string, name: string) => ({
  ...EMPTY_CONTACT,
  contact_uid,
  name,
  title: 'Buyer',
});

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => unsaved.map(({ word }) => word),
});
const client = {} as { store: StoreApi<CustomerContextValue> };
let page: { unmount: () => void };
let changes: ReturnType<typeof failRequests>;
let reads: ReturnType<typeof failRequests>;
let device: ReturnType<typeof simulateClient>;
let serviceFetch: typeof fetch;
let lastWord: number;
/** Words typed into a field that are neither saved nor discarded. */
let unsaved: { label: Label; word: string }[];
/** The newest value that a colleague has stored, until the user has seen it. */
let unseen: Partial<Record<Label, { value: string; at: number }>>;
/** When each request was sent; what arrives late cannot know what has changed since. */
let sentAt: Map<unknown, number>;
let sendingFetch: typeof fetch;
/** Paid requests that have reached the service, by contact. */
let paid: Map<string, number>;
let saves: number;
let found: string[];

const record = () => companiesOf(service.world, USER)[0]!;
const stored = (label: Label): string =>
  label === '职位' ? record().key_contact[0]!.title : record()[label === '地址' ? 'location' : 'phone'];

function Profile() {
  const store = useCustomerStore();
  useEffect(() => void Object.assign(client, { store }), [store]);
  const company = useCompany(record().id, undefined);
  return (
    <>
      <visitor.Watch />
      {company ? <CompanyBasicDetail company={company} /> : null}
    </>
  );
}
const open = () => void (page = render(<Profile />, { wrapper: ClientStores }));

/** The first field with this label: the company's, or the first contact's. */
const fieldOf = (label: Label): HTMLInputElement | undefined =>
  [...document.querySelectorAll('input')].find(
    (input) => document.getElementById(input.getAttribute('aria-labelledby') ?? '')?.textContent === label,
  );

/** Notes what the user can read, and which of his words the service has. */
function look(): void {
  const inputs = [...document.querySelectorAll('input')].map(({ value }) => value);
  const text = [document.body.textContent, ...inputs].join('\n');
  for (const label of LABELS) if (text.includes(unseen[label]?.value ?? '\n\n')) delete unseen[label];
  unsaved = unsaved.filter(({ label, word }) => !stored(label).includes(word));
}

/** Observes what reaches the service. */
async function serve(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const url = input instanceof Request ? input.url : String(input);
  const before = Object.fromEntries(LABELS.map((label) => [label, stored(label)])) as Record<Label, string>;
  const response = await serviceFetch(input, init);
  if (init?.method === 'PATCH') {
    saves += 1;
    for (const label of LABELS) {
      const other = unseen[label];
      if (
        other &&
        other.at < (sentAt.get(init.body) ?? 0) &&
        before[label] === other.value &&
        stored(label) !== other.value
      )
        found.push(`overwritten: ${label} of a colleague`);
    }
    look();
  }
  const [, action] = /\/(unlock-contact|contact-phone)$/.exec(url) ?? [];
  if (action) {
    const body = JSON.parse(init?.body as string) as { name: string; request_id?: string };
    const { data } = (await response.clone().json()) as { data?: { status?: string } };
    // The service has the number from an earlier order.
    const isRepeated = body.request_id !== undefined || data?.status === 'ready';
    if (response.status < 300 && !isRepeated) {
      const order = `${action} ${body.name}`;
      paid.set(order, (paid.get(order) ?? 0) + 1);
    }
  }
  return response;
}

function find(name: Name, failure: Failure): Action {
  const change = () => changes.failNext(failure);
  const field = LABELS.find((label) => name === `types into ${label}`);
  if (field) {
    const input = fieldOf(field);
    return (
      !!input &&
      (() => {
        const word = `w${(lastWord += 1)}`;
        unsaved.push({ label: field, word });
        fireEvent.change(input, { target: { value: `${input.value} ${word}` } });
      })
    );
  }
  const colleagueField = LABELS.find((label) => name === `a colleague changes ${label}`);
  if (colleagueField)
    return () => {
      const value = `c${(lastWord += 1)}`;
      if (colleagueField === '职位') record().key_contact[0]!.title = value;
      else record()[colleagueField === '地址' ? 'location' : 'phone'] = value;
      unseen[colleagueField] = { value, at: Date.now() };
    };
  switch (name) {
    case 'edits':
      return pressInFront('编辑潜客资料');
    case 'saves':
      return pressInFront('保存', change);
    case 'cancels':
      return pressInFront('取消', () => (unsaved = []));
    case 'searches an address':
      return pressInFront('使用其他付费数据源搜索邮箱', change);
    case 'orders a number':
      return pressInFront('获取手机号', change);
    case 'leaves and returns':
      return async () => {
        page.unmount();
        await pass(300);
        reads.failNext(failure);
        open();
        await pass(1000);
      };
    case 'reloads the page':
      return () =>
        device.restart(async () => {
          page.unmount();
          open();
          await pass(1000);
        });
    case 'signs out and in':
      return () => visitor.signsOutAndIn();
    case 'another user takes the device':
      return () => visitor.uses();
    case 'returns to the window':
      return () => returnToWindow(failure);
    default:
      return false;
  }
}

async function returnToWindow(failure: Failure) {
  await pass(31_000);
  reads.failNext(failure);
  act(() => void window.dispatchEvent(new Event('focus')));
}

const WEIGHTS = {
  edits: 6,
  'types into 地址': 6,
  'types into 公司电话': 3,
  'types into 职位': 3,
  saves: 6,
  cancels: 1,
  'searches an address': 6,
  'orders a number': 6,
  'a colleague changes 地址': 2,
  'a colleague changes 公司电话': 2,
  'a colleague changes 职位': 2,
  'leaves and returns': 3,
  'returns to the window': 1,
  'another user takes the device': 1,
  'reloads the page': 2,
  'signs out and in': 2,
};
type Name = keyof typeof WEIGHTS;

simulate('no typed word is lost, no newer one overwritten, and no contact paid for twice', {
  runs: 6,
  finds: [
    'searches an address (slow) +50 · signs out and in +50 · searches an address +300',
    'orders a number (doneAfter504) +300 · leaves and returns +300 · orders a number +2000',
    'orders a number (lost) +50 · leaves and returns +15000 · orders a number +300',
    'orders a number +300 · orders a number (rejected) +50 · orders a number +15000',
    'edits +50 · types into 地址 +15000 · saves (slow) +300 · a colleague changes 职位 +2000 · types into 职位 +50 · types into 地址 +15000 · saves +300',
    'edits +15000 · types into 地址 +2000 · types into 职位 +50 · saves (slow) +300 · leaves and returns +2000 · searches an address +300 · leaves and returns +15000 · searches an address +300',
    // Two windows write the form's draft at the same time.
    'edits +15000 · types into 地址 +300 · saves (doneAfter504) +2000 · leaves and returns (slow) +50 · leaves and returns +300 · edits +2000 · types into 职位 +300 · types into 职位 +50 · types into 地址 +2000 · types into 职位 +300 · saves (refused) +300 · types into 地址 +300',
    'edits +15000 · types into 职位 +300 · saves (doneAfter504) +2000 · cancels +300 · searches an address +300 · edits +15000 · saves +300 · searches an address +50',
  ],
  weights: WEIGHTS,
  async start() {
    service.reset();
    service.signIn('complete');
    startRouter('/customer');
    const key_contact = [contact('c1', 'Ann'), contact('c3', 'Bob')];
    const [company] = companiesOf(service.world, USER);
    service.world.set(companies, [{ ...company!, location: 'Bonn', phone: '+49 228 555 0100', key_contact }]);
    visitor.problems.length = 0;
    [lastWord, saves, sentAt] = [0, 0, new Map()];
    [unsaved, unseen, paid, found] = [[], {}, new Map(), []];
    serviceFetch = globalThis.fetch;
    globalThis.fetch = serve;
    changes = failRequests((method, url) => method !== 'GET' && url.includes('/prospect/'));
    reads = failRequests((method, url) => method === 'GET' && url.includes('/prospect/'));
    sendingFetch = globalThis.fetch;
    globalThis.fetch = (input, init) => {
      sentAt.set(init?.body, Date.now());
      return sendingFetch(input, init);
    };
    device = simulateClient();
    open();
    await pass(2000);
  },
  find(name, failure) {
    look();
    const action = find(name, failure);
    return action && (() => device.run(action));
  },
  async problems() {
    await returnToWindow('none');
    await pass(10_000);
    // Unsaved words must still be in the form.
    const edit = pressInFront('编辑潜客资料');
    if (edit) await act(async () => edit());
    await pass(1000);
    look();
    const company = client.store.getState().companies[0];
    return [
      ...found,
      ...visitor.problems,
      ...unsaved
        .filter(({ label, word }) => !fieldOf(label)?.value.includes(word))
        .map(({ label, word }) => `lost: ${word} in ${label}`),
      ...[...paid]
        .filter(([, times]) => times > 1)
        .map(([order, times]) => `paid twice: ${order} ${times} times`),
      ...(company?.location === stored('地址') && company.phone === stored('公司电话')
        ? []
        : ['outdated: the profile']),
    ];
  },
  reached: () => ({
    saves,
    addresses: paid.get('unlock-contact Ann') ?? 0,
    numbers: paid.get('contact-phone Ann') ?? 0,
  }),
  stop() {
    page.unmount();
    device.stop();
    globalThis.fetch = sendingFetch;
    reads.stop();
    changes.stop();
    globalThis.fetch = serviceFetch;
  },
});
