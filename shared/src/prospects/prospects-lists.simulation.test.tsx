/*
 * Plays weighted steps on the customer page, including changes made on other devices, and compares
 * what the client sends and lists with the service's records. Before an ordinary step the ticks on
 * the screen are read into `ticked`. Pressing a batch action copies them to `asked`, and the
 * `fetch` installed by `start` holds the company ids of a request against these copies. Companies
 * changed elsewhere wait in `unseen`, so that `problems` can compare the lists twice: without them
 * first, and in full after a return to the window. `start` has to reset all this state, as it
 * outlives a run.
 */
import { act, fireEvent, render } from '@testing-library/react';
import { useEffect } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import '@/shell/fill-slots';
import { ClientStores } from '@/testing/client-stores';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { frontDialog, nameOfButton, pressInFront } from '@/testing/simulation/screen';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { simulateClient } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../service/account/seed';
import { realClock } from '../../../service/core/clock';
import type { ProspectCompany } from '../../../service/prospects/records';
import { companies, companiesOf, prospectTags } from '../../../service/prospects/seed';
import { testService } from '../../../service/testing';
import CustomerPage from './page/CustomerPage';
import { ProspectNav } from './page/nav/ProspectNav';
import { activeCompanies } from './store/company-lists';
import { useCustomerStore, type CustomerContextValue } from './store/store';

const service = testService({ as: 'complete', clock: realClock() });
const { user_id: USER } = ACCOUNTS.complete;
const NAMES = ['Alpha one', 'Beta one', 'Gamma one', 'Delta two', 'Epsilon two', 'Zeta two'];
const SEARCH = 'one';
const TAG = { id: 2, name: '已寄样' };
const GROUP = { id: 2, name: '欧洲照明' };
const NEW_TAG = '展会';
/** When some of the companies were found. */
const OLD_DAY = '2026-03-02';

const visitor = anotherUser({ signIn: (name) => service.signIn(name), words: () => NAMES });
const client = {} as { store: StoreApi<CustomerContextValue> };
let page: ReturnType<typeof render>;
let device: ReturnType<typeof simulateClient>;
let changes: ReturnType<typeof failRequests>;
let reads: ReturnType<typeof failRequests>;
let failingFetch: typeof fetch;
/** The ids of companies that the user has seen ticked. */
let ticked: Set<number>;
/** What was ticked when batch actions were pressed, and how many the screen told. */
let asked: { ids: Set<number>; count: number }[];
/** The list in which Escape has ended the selection, what was ticked, and the notice that offers to undo it. */
let ended: { list: string; ids: Set<number>; undo: () => void } | undefined;
let chosenTag: string | undefined;
let found: string[];
/** Companies that a batch has just tagged or added to a group, which ends their selection. */
let finishedIds: readonly number[];
/** The list was reloaded with a filter that an older version has stored. */
let hasOlderFilter: boolean;
let batches: number;
/** Companies that other devices have changed since the user returned to the window. */
let unseen: Set<number>;
let changedElsewhere: number;

const records = () => companiesOf(service.world, USER);
/**
 * The screen shows names and the requests carry ids, so the companies need distinct names. A name
 * without a record gives 0.
 */
const idOf = (name: string) => records().find((company) => company.display_name === name)?.id ?? 0;

function Page() {
  const store = useCustomerStore();
  // Hands the store to the checks outside React. After a reload the new mount puts its own store
  // here.
  useEffect(() => void Object.assign(client, { store }), [store]);
  // As behind the router's guard.
  const isSignedIn = useAuthContext(({ authData }) => authData !== null);
  return (
    <>
      <visitor.Watch />
      <ProspectNav />
      {isSignedIn ? <CustomerPage /> : null}
    </>
  );
}
const open = () => void (page = render(<Page />, { wrapper: ClientStores }));

const boxes = () => [...document.querySelectorAll<HTMLInputElement>('article input[type=checkbox]')];
const idOfBox = (box: HTMLInputElement) => idOf(box.ariaLabel?.replace('选择 ', '') ?? '');
/**
 * Gives 3 for '当前已选择 3 家', and 0 if the text is missing, which the callers take as nothing
 * selected.
 */
const toldCount = () => Number(/当前已选择 (\d+) 家/.exec(document.body.textContent ?? '')?.[1] ?? 0);
const pressedTag = () => {
  const chip = document.querySelector('button[aria-pressed=true]');
  return chip ? nameOfButton(chip) : undefined;
};

/** To be called before the user can tick the companies again. */
function checkDeselected(): void {
  const { selectedCompanyIds } = client.store.getState();
  for (const id of finishedIds)
    if (selectedCompanyIds.includes(id)) found.push(`still ticked: ${id} after its batch`);
  // Emptied after one look, so that a company the user ticks again later is not reported.
  finishedIds = [];
}
/** Looks at the ticks, as the user does before he presses a button. */
function readTicks(): void {
  // Without a count on the screen the selection is over, also for companies that are not in view.
  // While there is one, ids without a box stay in the set: a company ticked before a search still
  // counts when the search hides it.
  if (!toldCount()) ticked.clear();
  for (const box of boxes())
    if (box.checked) ticked.add(idOfBox(box));
    else ticked.delete(idOfBox(box));
}
/** Compares what is sent with what was ticked when an action was pressed. */
function checkBatch(path: string, ids: readonly number[]): void {
  // A request whose path ends in `remove` may name fewer companies than were ticked, but none that
  // was not.
  const isPart = path.endsWith('remove');
  const deletedIds = new Set(records().flatMap(({ id, deleted_at }) => (deleted_at ? [id] : [])));
  // An earlier press may match too, not just the last one. With 1, 2 and 3 ticked and a count of
  // 3, sending 1 and 2 passes only if 3 has been deleted or the request is a removal. Sending 4
  // fails in any case.
  const isAsked = asked.some(({ ids: tickedIds, count }) => {
    const others = [...tickedIds].filter((id) => !ids.includes(id));
    // Companies deleted on another device since the press are left out.
    const isWhole = ids.length === count || others.every((id) => deletedIds.has(id));
    return ids.every((id) => tickedIds.has(id)) && (isPart || isWhole);
  });
  if (!isAsked) found.push(`not as ticked: ${path} changes ${ids.join(' ')}`);
  batches += 1;
}

/** @param filter the stored one of the list */
const reload = (failure: Failure, filter?: Readonly<Record<string, string>>): Promise<void> =>
  device.restart(async () => {
    page.unmount();
    ticked.clear();
    chosenTag = undefined;
    const stored = { choice: { tagId: null, filter }, search: '', group: null, pageStart: 0 };
    // Has to happen between unmounting and opening, so that the new page starts with this entry.
    // Without a filter the state is cleared, and nothing chosen earlier remains in it.
    window.history.replaceState(filter ? { [`prospects ${USER}`]: stored } : null, '');
    reads.failNext(failure);
    open();
    await pass(1000);
  });
/** Compares the filtered list with the service's, once it is there, and removes the filter. */
function checkOlderFilter(): Action {
  const shown = document.body.textContent ?? '';
  // The list has not arrived yet. The flag stays set, so the next step comes back here and looks
  // again.
  if (!document.querySelector('article')) return () => pass(1000);
  return () => {
    // Of the companies from `start`, those with an even index were found on the old day. So Alpha
    // one, Gamma one and Epsilon two have to be shown unless they are deleted, and the others must
    // be absent.
    for (const { display_name, created_at, deleted_at } of records())
      if (shown.includes(display_name) !== (!deleted_at && !!created_at?.startsWith(OLD_DAY)))
        found.push(`older filter: ${display_name}`);
    hasOlderFilter = false;
    return reload('none');
  };
}

/** Changes one company after the other on another device. */
const onAnotherDevice = (change: (company: ProspectCompany) => void) => () => () => {
  const all = records().filter((company) => !company.deleted_at);
  // The counter goes up before it is used: with six companies the first change hits index 1, Beta
  // one, and the next index 2. An empty list gives `undefined`, and nothing happens.
  const company = all[(changedElsewhere += 1) % all.length];
  if (!company) return;
  // The record changes in the service without an event for the client, so until the next return
  // the lists may differ in this company.
  unseen.add(company.id);
  change(company);
};
const ELSEWHERE = {
  'another device trashes': onAnotherDevice((company) => (company.deleted_at = service.world.time())),
  'another device tags': onAnotherDevice(
    (company) => (company.tag_ids = company.tag_ids.includes(TAG.id) ? [] : [TAG.id]),
  ),
  'the assistant finds a company': (failure: Failure) => () => {
    const [pattern] = records();
    // Counting the records keeps the ids apart: with six companies the new one gets 90006, the
    // next 90007. Its name ends in the search word, so a search finds it as well.
    const id = 90_000 + records().length;
    const more = { id, display_name: `Found ${id} one`, tag_ids: [TAG.id], deleted_at: null };
    service.world.get(companies).push({ ...pattern!, ...more, created_at: service.world.time() });
    // The company is not added to `unseen`. The client has been told by the event and must list it
    // even if the first read fails.
    reads.failNext(failure);
    emitCrossPlatformEvent('customer:refreshCompanies', {});
  },
  'returns to the window': (failure: Failure) => () => returnToWindow(failure),
  'reloads with the filter of an older version': () => () => {
    hasOlderFilter = true;
    return reload('none', { discoveredFrom: OLD_DAY, discoveredTo: OLD_DAY });
  },
  'another user takes the device': () => async () => {
    // Neither ticks nor a chosen tag are expected to outlast a change of user, so both are
    // forgotten before the visit.
    ticked.clear();
    chosenTag = undefined;
    await visitor.uses();
  },
  'signs out and in': () => async () => {
    ticked.clear();
    chosenTag = undefined;
    await visitor.signsOutAndIn();
  },
  'reloads the page': (failure: Failure) => () => reload(failure),
};

const click = (box: HTMLInputElement | undefined): Action => !!box && (() => fireEvent.click(box));

/** Checks the box with this label, if it is not checked yet. */
function tick(label: string): Action {
  // An open dialog limits the search to its own boxes. Without one the whole page counts, as for
  // '全选当前页'.
  const all = [...(frontDialog() ?? document).querySelectorAll<HTMLInputElement>('input[type=checkbox]')];
  const box = all.find((one) => one.closest('label')?.textContent === label && !one.checked);
  return !!box && (() => fireEvent.click(box));
}

/** What is carried out long after its failure is like a change on another device. */
function chooseOutcome(failure: Failure): void {
  changes.failNext(failure);
  // Takes the ids from the latest press, so `ask` has to add its copy before it calls this.
  // Confirming a dialog later refers to the same entry.
  if (failure === 'doneAfter504') for (const id of asked.at(-1)?.ids ?? []) unseen.add(id);
}

/** The next step in the open dialog. */
function goOn(failure: Failure): Action {
  // One call makes one move: it fills in the name of a new tag, ticks a choice or confirms. Adding
  // a tag thus takes two calls in the dialog, one that ticks 已寄样 and one that presses 确认添加.
  const input = frontDialog()?.querySelector<HTMLInputElement>('input[placeholder="标签名称"]');
  if (input && !input.value) return () => fireEvent.change(input, { target: { value: NEW_TAG } });
  const isChosen = !!frontDialog()?.querySelector('input:checked');
  // Nothing more is ticked once a box is checked or the name field is there, otherwise the dialog
  // would collect choices and be confirmed later.
  for (const label of input || isChosen ? [] : [TAG.name, GROUP.name]) {
    const choice = tick(label);
    if (choice) return choice;
  }
  for (const label of ['创建', '确认添加', '确认加入', '移入回收站', '恢复']) {
    const confirm = pressInFront(label, () => chooseOutcome(failure));
    if (confirm) return confirm;
  }
  return false;
}

/**
 * Buttons with `aria-pressed` stand for the list here; their absence is taken as the recycle bin.
 */
const shownList = () => (document.querySelector('button[aria-pressed]') ? 'list' : 'recycle bin');

function pressEscape(): void {
  // Copied before the key is pressed, because `ticked` is emptied once the count has gone from the
  // screen.
  const ids = new Set(ticked);
  const list = shownList();
  const target = document.activeElement ?? document.body;
  fireEvent.keyDown(target, { key: 'Escape' });
  fireEvent.keyUp(target, { key: 'Escape' });
  const action = Toast.getState().message?.props?.action;
  if (action?.label === '撤销') ended = { list, ids, undo: action.onPress };
}
/** Notices can be pressed long after the user has gone on to something else. */
const pressOldNotice: Action = () => {
  if (!ended) return;
  const { list, ids, undo } = ended;
  // Forgotten before it is pressed, so one notice is undone once.
  ended = undefined;
  act(undo);
  // The ticks are expected back only in the list where Escape was pressed. If the user has moved
  // to the recycle bin, they stay out of `ticked`, and a batch there that sends these ids is
  // reported.
  if (list === shownList()) for (const id of ids) ticked.add(id);
};

/**
 * Pressing the chosen tag again removes the filter, so `undefined` is expected then. Otherwise the
 * new tag replaces the old one.
 */
const chooseTag = (tag: string): Action =>
  pressInFront(tag, () => (chosenTag = pressedTag() === tag ? undefined : tag));

function find(name: Name, failure: Failure): Action {
  if (name === 'goes on') return !!frontDialog() && goOn(failure);
  if (name === 'creates a tag') {
    // Asks the service and not the screen, so the tag is created at most once even if its response
    // got lost.
    const isKnown = service.world.get(prospectTags).some((tag) => tag.name === NEW_TAG);
    return !!frontDialog() && !isKnown && pressInFront('添加新标签');
  }
  if (name === 'closes the dialog')
    return !!frontDialog() && (pressInFront('取消') || pressInFront('关闭弹窗'));
  // Comes before the check for a dialog, so changes from elsewhere can also happen while one is
  // open.
  if (name in ELSEWHERE) return ELSEWHERE[name as keyof typeof ELSEWHERE](failure);
  // The steps below belong to the page, which is out of reach behind a dialog.
  if (frontDialog()) return false;

  const ask = () => {
    // Reads the ticks once more at the press itself, since the page may have changed after the
    // step was found.
    readTicks();
    asked.push({ ids: new Set(ticked), count: toldCount() });
    chooseOutcome(failure);
  };
  const bar = document.querySelector('[role=toolbar][aria-label="批量操作"]');
  const batch = (label: string) => !!bar && pressInFront(label, ask, bar);
  switch (name) {
    case 'ticks':
      // The first of these steps starts the batch mode where its button is offered, and the next
      // ones tick the first free box.
      return pressInFront('批量操作') || click(boxes().find((box) => !box.checked));
    case 'ticks the last':
      return click(boxes().findLast((box) => !box.checked));
    case 'unticks':
      return click(boxes().find((box) => box.checked));
    case 'ticks all':
      return tick('全选当前页');
    case 'stops selecting':
      return pressInFront('退出批量');
    case 'presses Escape':
      return toldCount() > 0 && pressEscape;
    case 'presses an old notice':
      return !!ended && pressOldNotice;
    case 'searches': {
      const box = document.querySelector<HTMLInputElement>('input[aria-label="搜索公司"]');
      // Switches between a search for 'one', which fits Alpha, Beta and Gamma, and no search.
      return !!box && (() => fireEvent.change(box, { target: { value: box.value ? '' : SEARCH } }));
    }
    case 'chooses a tag':
      return chooseTag(TAG.name);
    case 'chooses the new tag':
      return chooseTag(NEW_TAG);
    case 'chooses a group':
      return pressInFront(GROUP.name, () => reads.failNext(failure));
    case 'trashes or restores':
      return batch('移入回收站') || batch('恢复');
    case 'tags':
      return batch('标记');
    case 'joins a group':
      return batch('加入公海');
    case 'leaves the groups':
      return batch('退出公海');
    case 'opens or closes the recycle bin':
      return pressInFront('回收站', () => reads.failNext(failure)) || pressInFront('返回');
    default:
      return false;
  }
}

async function returnToWindow(failure: Failure) {
  await pass(31_000);
  reads.failNext(failure);
  // Only a return whose reads are not made to fail must bring the client up to date. After a
  // failure the changed companies stay excused.
  if (failure === 'none') unseen.clear();
  // The failure has to be set before this event, so that it meets the reads the event leads to.
  act(() => void window.dispatchEvent(new Event('focus')));
}

/** Differences between the client's list and the service's. */
function differences(isKnown: (id: number) => boolean): string[] {
  const listed = new Map(
    activeCompanies(client.store.getState().companies).map((company) => [company.id, company]),
  );
  return records().flatMap(({ id, display_name, deleted_at, tag_ids, sea_group_id }) => {
    const company = listed.get(id);
    if (!isKnown(id)) return [];
    // A company missing from the client's list is right exactly if the service has deleted it.
    // Missing but not deleted, or listed although deleted, is a difference.
    if (!company || deleted_at) return !company === !!deleted_at ? [] : [`listed: ${display_name}`];
    // Equal size and every id present mean the same tags in whatever order. For groups, the
    // client's first one is compared, with `null` for none.
    const tags = new Set(company.tags?.map((tag) => tag.id));
    return [
      ...(tags.size === tag_ids.length && tag_ids.every((tag) => tags.has(tag))
        ? []
        : [`tags: ${display_name}`]),
      ...((company.sea_groups?.[0]?.id ?? null) === sea_group_id ? [] : [`group: ${display_name}`]),
    ];
  });
}

/**
 * The keys are the names of the steps. A new one needs an entry in `ELSEWHERE` or a case in
 * `find`, or it ends in the default and is never offered.
 */
const WEIGHTS = {
  ticks: 8,
  'goes on': 8,
  'ticks the last': 3,
  unticks: 1,
  'ticks all': 2,
  'stops selecting': 1,
  'presses Escape': 2,
  'presses an old notice': 2,
  searches: 2,
  'chooses a tag': 2,
  'chooses the new tag': 2,
  'chooses a group': 2,
  'trashes or restores': 4,
  tags: 4,
  'joins a group': 4,
  'leaves the groups': 3,
  'creates a tag': 3,
  'closes the dialog': 1,
  'opens or closes the recycle bin': 2,
  'another device trashes': 1,
  'another device tags': 1,
  'the assistant finds a company': 1,
  'returns to the window': 1,
  'reloads the page': 1,
  'reloads with the filter of an older version': 1,
  'another user takes the device': 1,
  'signs out and in': 1,
};
type Name = keyof typeof WEIGHTS;

simulate('batches change exactly what was ticked, and the lists equal the service', {
  runs: 6,
  weights: WEIGHTS,
  finds: [
    'ticks +300 · ticks +300 · ticks the last +300 · presses Escape +300 · opens or closes the recycle bin +2000 · presses an old notice +300 · trashes or restores +300 · goes on +3000',
  ],
  async start() {
    service.reset();
    service.signIn('complete');
    startRouter('/customer');
    // The index spreads the properties: Beta, Delta and Zeta are in the group, Alpha and Delta
    // have the tag. So there are companies with both, with one and with neither.
    service.world.set(
      companies,
      records()
        .slice(0, NAMES.length)
        .map((company, index) => ({
          ...company,
          display_name: NAMES[index]!,
          sea_group_id: index % 2 ? GROUP.id : null,
          tag_ids: index % 3 ? [] : [TAG.id],
          created_at: `2026-03-0${index % 2 ? 5 : 2}T08:00:00Z`,
          deleted_at: null,
        })),
    );
    visitor.problems.length = 0;
    [ticked, asked, unseen, found, finishedIds] = [new Set(), [], new Set(), [], []];
    [batches, changedElsewhere, chosenTag, hasOlderFilter] = [0, 0, undefined, false];
    ended = undefined;
    changes = failRequests((method, url) => method !== 'GET' && url.includes('/prospect/'));
    reads = failRequests((method, url) => method === 'GET' && url.includes('/prospect/'));
    failingFetch = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      const body = typeof init?.body === 'string' ? (JSON.parse(init.body) as Record<string, number[]>) : {};
      const { company_basic_ids: ids } = body;
      const url = input instanceof Request ? input.url : String(input);
      if (ids) checkBatch(url, ids);
      const response = await failingFetch(input, init);
      // Reads a clone, because a body can be read only once and the client still needs it.
      const result = ids && response.ok && (await response.clone().text());
      // A status of 200 is not enough: an answer with `"success":false` or an HTML page leaves the
      // batch unfinished. Paths ending in `remove` do not match, so leaving a group is not
      // expected to end the selection.
      if (result && /(?:tags|members)$/.test(url) && !/"success":false|<html/.test(result)) finishedIds = ids;
      return response;
    };
    device = simulateClient();
    open();
    await pass(4000);
  },
  find(name, failure) {
    // Comes first, while the ticks are still those the batch has left behind.
    checkDeselected();
    // As long as the older filter is on, its check replaces whatever step was asked for.
    if (hasOlderFilter) return checkOlderFilter();
    readTicks();
    const action = find(name, failure);
    return action && (() => device.run(action));
  },
  async problems() {
    // Worked out before the return, which clears `unseen`. These differences cannot be excused by
    // changes from other devices.
    const before = differences((id) => !unseen.has(id)).map((text) => `before the return, ${text}`);
    const isBinOpen = !document.querySelector('button[aria-pressed]');
    if (!isBinOpen && pressedTag() !== chosenTag)
      found.push(`filter: the list shows ${pressedTag()} instead of ${chosenTag}`);
    // From here on the client has had its chance to catch up, so the last comparison excuses no
    // company.
    await returnToWindow('none');
    await pass(10_000);
    return [...found, ...visitor.problems, ...before, ...differences(() => true)];
  },
  reached: () => ({ batches }),
  stop() {
    page.unmount();
    device.stop();
    globalThis.fetch = failingFetch;
    reads.stop();
    changes.stop();
  },
});
