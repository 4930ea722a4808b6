import { render } from '@testing-library/react';
import type { StoreApi } from 'zustand';
import { ACCOUNTS } from '../../../../service/account/seed';
import { freeChecksUsed } from '../../../../service/background-check/quota';
import { checkTasks } from '../../../../service/background-check/seed';
import { realClock, DAY } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { vi } from 'vitest';
import { AuthProvider, useAuthStore, type AuthContextValue } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { activeCompanies } from '@/prospects/store/company-lists';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '@/prospects/store/store';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { separateWindows, SimulatedWindow } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { createBackgroundCheckTask } from '../api';
import { companyRecordPrimaryAction } from '../records/actions';
import { useTaskActions } from '../records/use-task-actions';
import { readCompanyList } from '../rules/company-list';
import { classifyProspectBackground } from '../rules/prospects';
import { canSubmitByQueue } from '../rules/queue';
import type { Checks } from '../state/types';
import { usePageChecks } from './use-page-checks';

const clock = realClock();
const service = testService({ as: 'complete', clock });
const { user_id: USER } = ACCOUNTS.complete;
/** The check of a company with "失败" in its name fails. */
const NAMES = [
  'Alpha GmbH',
  'Beta 失败',
  'Gamma Ltd',
  'Delta Inc',
  'Epsilon 失败',
  'Zeta Oy',
  'Eta AS',
  'Theta AB',
];
const ROWS = ['公司名称', 'Iota SA', 'Kappa SA', 'Lambda SA', 'My SA'];
const TABLE = new File([ROWS.join('\n')], 'a.csv', { type: 'text/csv' });
const CARD = new File(['x'], 'card.png', { type: 'image/png' });

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => typed,
  look: () =>
    JSON.stringify([windows[front]?.checks.getState().text, windows[front]?.checks.getState().confirmation]),
});

/** A window with the page's stores, without its markup. */
interface Window {
  auth: StoreApi<AuthContextValue>;
  checks: StoreApi<Checks>;
  prospects: StoreApi<CustomerContextValue>;
  actions: ReturnType<typeof useTaskActions>;
  close: () => void;
}
function openWindow(): Window {
  const opened = {} as Window;
  const Page = () => {
    opened.auth = useAuthStore();
    opened.checks = usePageChecks({ offerConversation: () => {}, closeReport: () => {} });
    opened.prospects = useCustomerStore();
    const { reload, checkAgain } = opened.checks.getState();
    opened.actions = useTaskActions(reload, checkAgain);
    return null;
  };
  // Only these, since all stores of the client take longer than everything else.
  const stores = (
    <AuthProvider>
      <AccountScope>
        <CustomerProvider>
          <Page />
        </CustomerProvider>
      </AccountScope>
    </AuthProvider>
  );
  opened.close = render(stores).unmount;
  return opened;
}

/** The number of paid checks of each company. */
function paidChecks(): Map<string, number> {
  const paid = new Map<string, number>();
  for (const { items, user_id, to_confirm } of service.world.get(checkTasks))
    for (const { company_name: name, status } of items)
      if (user_id === USER && !to_confirm && !['failed', 'canceled', 'skipped'].includes(status))
        paid.set(name, (paid.get(name) ?? 0) + 1);
  return paid;
}

let windows: Window[];
/** The window in front. */
let front: number;
let requests: ReturnType<typeof failRequests>;
/** Holds all windows. Once it is closed, it receives no responses and sends nothing more. */
let client: SimulatedWindow;
let stopClients: () => void;
function separateClients(): void {
  client = new SimulatedWindow();
  const { fetch } = globalThis;
  // Also for requests of effects, which React runs outside `client.run`.
  globalThis.fetch = (...request) => client.fetch(() => fetch(...request));
  stopClients = separateWindows();
}
/** The presses that can cost something. */
let presses: number;
let typed: string[];
let deselected: Set<number>;
/** The table is uploaded only once, since a second upload would be another order. */
let isUploaded: boolean;
/** Cards and tables have the same dialog. */
let isDialogForCards: boolean;
let paidBefore: Map<string, number>;
let checkedElsewhere: string[];

const linesOf = ({ checks }: Window) =>
  checks
    .getState()
    .text.split('\n')
    .map((line) => line.trim());
const checkedNames = () =>
  service.world.get(checkTasks).flatMap(({ items }) => items.map((item) => item.company_name));
const isUnderWay = (name: string): boolean =>
  localStorage.getItem('sw.requests.unanswered')?.includes(name) ?? false;
/** Was checked, and no request for it is under way: typed again, it is another order. */
const isAnswered = (name: string): boolean =>
  checkedNames().includes(name) &&
  !windows.some((window) => window.checks.getState().confirmSubmitting || linesOf(window).includes(name)) &&
  !isUnderWay(name);
const countOf = (names: readonly string[], name: string) => names.filter((other) => other === name).length;

type Step = (() => unknown) | false;

/** Selects a prospect, then has it checked. */
function findProspectStep({ checks, prospects }: Window): Step {
  const { queue, startProspectChecks } = checks.getState();
  const { companies, selectedCompanyIds: selected, setSelectedCompanyIds } = prospects.getState();
  if (selected.length) return canSubmitByQueue(selected.length, queue) && (() => void startProspectChecks());
  const next = activeCompanies(companies).find(
    (company) => classifyProspectBackground(company) === 'unchecked',
  );
  return next !== undefined && (() => setSelectedCompanyIds([next.id]));
}

/** Adds a card or the table, then has its companies checked. */
function findFileStep(state: Checks, pay: (work: () => unknown) => Step): Step {
  const { queue, sheet, images, uploads } = state;
  const hasCapacity = !queue || queue.remaining_companies > 0;
  if (sheet?.selected.size) return hasCapacity && (() => void state.startSheetChecks());
  if (images.length) return hasCapacity && pay(state.recognizeCardImages);
  if (isDialogForCards) return () => void state.acceptDroppedFiles([CARD]);
  const upload = uploads.find(({ file_name: file }) => file === TABLE.name);
  if (upload) return !sheet && (() => void state.continueUpload(upload.upload_id));
  return (
    !isUploaded &&
    (() => {
      isUploaded = true;
      void state.acceptDroppedFiles([TABLE]);
    })
  );
}

/** What the user can do in the window in front. */
function findAction(name: Action, failure: Failure): Step {
  const { checks, actions } = windows[front]!;
  const state = checks.getState();
  const { confirmation, confirmSubmitting, view, queue, sheet, cardStage, sheetReading } = state;
  const isBusy = sheetReading || cardStage === 'recognizing';
  const isHome = !confirmation && view === 'home' && !isBusy;
  const isDialog = !confirmation && view !== 'home' && !isBusy;
  const pay = (work: () => unknown) => () => {
    presses += 1;
    // The client repeats a lost request at once. Two times out of three, that fails too.
    requests.failNext(failure, presses % 3 ? 2 : 1);
    void client.run(work);
  };
  switch (name) {
    case 'types':
    case 'types a checked company': {
      const isNew = name === 'types';
      const company = isNew ? NAMES.find((other) => !typed.includes(other)) : typed.find(isAnswered);
      return (
        isHome &&
        company !== undefined &&
        (() => {
          typed.push(company);
          state.setText([...linesOf(windows[front]!).filter(Boolean), company].join('\n'));
        })
      );
    }
    case 'continues': {
      if (isHome) {
        const entered = readCompanyList(state.text).companies;
        return canSubmitByQueue(entered.length, queue) && (() => state.startChecks(entered));
      }
      if (!isDialog || cardStage) return false;
      return view === 'prospect' ? findProspectStep(windows[front]!) : findFileStep(state, pay);
    }
    case 'confirms':
      return confirmation !== null && !confirmSubmitting && pay(state.confirm);
    case 'cancels':
      return confirmation !== null && !confirmSubmitting && (() => void state.cancelConfirmation());
    case 'leaves and returns':
      return async () => {
        windows[front]!.close();
        await vi.advanceTimersByTimeAsync(300);
        windows[front] = openWindow();
        await vi.advanceTimersByTimeAsync(800);
      };
    case 'restarts the client':
      return async () => {
        client.close();
        client = new SimulatedWindow();
        for (const { checks: closing, close } of windows) {
          // Nothing waits for its running submission any more.
          closing.setState({ confirmSubmitting: false });
          close();
        }
        await vi.advanceTimersByTimeAsync(300);
        [windows, front] = [[openWindow()], 0];
        await vi.advanceTimersByTimeAsync(800);
      };
    case 'another user takes the device':
      return async () => {
        for (const open of windows) if (open !== windows[front]) open.close();
        [windows, front] = [[windows[front]!], 0];
        await visitor.uses(windows[front]!.auth);
      };
    case 'uses the other window':
      return async () => {
        front = 1 - front;
        windows[front] ??= openWindow();
        await vi.advanceTimersByTimeAsync(800);
      };
    case 'retries': {
      const record = state.records?.find((one) => companyRecordPrimaryAction(one) === 'retry');
      return (
        isHome && record !== undefined && !actions.isBusy(record) && pay(() => actions.run('retry', record))
      );
    }
    case 'closes the dialog':
      return isDialog && (() => state.switchView('home'));
    case 'opens prospects':
      return isHome && (() => state.switchView('prospect'));
    case 'opens tables':
    case 'opens cards':
      return (
        isHome &&
        (() => {
          isDialogForCards = name === 'opens cards';
          state.switchView('card');
        })
      );
    case 'deselects a row': {
      const [row, ...others] = sheet?.selected ?? [];
      return (
        isDialog &&
        view === 'card' &&
        row !== undefined &&
        others.length > 1 &&
        (() => {
          const company = ROWS[row - 1] ?? '';
          // The user may confirm a dialog of the other window that names it.
          const isAsked = windows.some(({ checks: other }) => other.getState().confirmation);
          if (!checkedNames().includes(company) && !isUnderWay(company) && !isAsked) deselected.add(row);
          state.toggleRow(row);
        })
      );
    }
    case 'removes the table':
      return isDialog && view === 'card' && sheet !== null && state.clearSheet;
    case 'confirms cards of a record': {
      const record = state.records?.find((one) => companyRecordPrimaryAction(one) === 'confirm');
      return isHome && record?.task_id ? () => void state.reviewCardTask(Number(record.task_id)) : false;
    }
    case 'another device checks a company': {
      const company = typed.at(-1);
      return (
        company !== undefined &&
        (async () => {
          checkedElsewhere.push(company);
          requests.failNext('none');
          await createBackgroundCheckTask({
            client_token: `device-${checkedElsewhere.length}`,
            source: 'info',
            confirmed: true,
            companies: [{ company_name: company }],
          });
        })
      );
    }
    case 'the free checks are used elsewhere':
      return () => void (service.world.get(freeChecksUsed)[USER] = 5);
    case 'the clock of the device changes': {
      // As with a flat battery, until the date is set.
      const change = clock.ahead > 0 ? clock.ahead : -60 * DAY;
      return () => {
        vi.setSystemTime(Date.now() + change);
        clock.advance(-change);
      };
    }
  }
}

const WEIGHTS = {
  types: 4,
  'types a checked company': 1,
  continues: 4,
  confirms: 4,
  cancels: 1,
  'leaves and returns': 2,
  'restarts the client': 1,
  'uses the other window': 2,
  retries: 2,
  'opens prospects': 2,
  'opens tables': 2,
  'opens cards': 2,
  'closes the dialog': 1,
  'deselects a row': 3,
  'removes the table': 1,
  'confirms cards of a record': 1,
  'another device checks a company': 1,
  'the free checks are used elsewhere': 1,
  'the clock of the device changes': 1,
  'another user takes the device': 1,
};
type Action = keyof typeof WEIGHTS;

simulate('each confirmed company is paid for once, and no other one', {
  runs: 20,
  weights: WEIGHTS,
  finds: [
    'types +2000 · continues +2000 · confirms (doneAfter504) +50 · another user takes the device +15000',
    'types +15000 · continues +2000 · confirms (slow) +300 · leaves and returns +300 · types +2000 · continues +2000 · confirms +15000',
    'types +50 · uses the other window +2000 · types +50 · continues +50 · confirms (doneAfter504) +300 · uses the other window +300 · leaves and returns +2000 · continues +50 · confirms +300',
    'uses the other window +300 · types +300 · types +50 · continues +2000 · confirms (doneAfter504) +300 · another device checks a company +15000 · confirms +15000',
    'types +15000 · uses the other window +15000 · continues +50 · confirms +50 · types a checked company +300',
    'the clock of the device changes +300 · types +300 · continues +300 · confirms (doneAfter504) +2000 · the clock of the device changes +300 · confirms +15000',
    'types +300 · continues +2000 · confirms (doneAfter504) +15000 · confirms (slow) +300 · leaves and returns +300 · types a checked company +2000',
    'types +300 · continues +2000 · confirms (refused) +2000 · restarts the client +300 · continues +50 · confirms +300',
  ],
  async start() {
    service.reset();
    service.signIn('complete');
    URL.createObjectURL = () => `blob:${Math.random()}`;
    URL.revokeObjectURL = () => {};
    visitor.problems.length = 0;
    [typed, checkedElsewhere, deselected, front] = [[], [], new Set(), 0];
    [isUploaded, isDialogForCards, presses] = [false, false, 0];
    requests = failRequests(
      (method, url) =>
        method === 'POST' && /\/background-check\/tasks(?:\/\d+\/(?:confirm|retry))?$/.test(url),
    );
    separateClients();
    startRouter('/bgcheck');
    paidBefore = paidChecks();
    windows = [openWindow()];
    await pass(1000);
  },
  find: findAction,
  problems() {
    const paid = paidChecks();
    const left = windows.flatMap((window) => linesOf(window));
    const checked = checkedNames();
    return [
      ...visitor.problems,
      ...[...paid].flatMap(([name, times]) => {
        const ordered = Math.max(1, paidBefore.get(name) ?? 0, countOf(typed, name));
        return times > ordered + countOf(checkedElsewhere, name)
          ? [`paid twice: ${name} was checked ${times} times`]
          : [];
      }),
      ...typed
        .filter((name) => countOf(checked, name) + Number(left.includes(name)) < countOf(typed, name))
        .map((name) => `lost: ${name} is neither checked nor in the text box`),
      ...[...deselected].flatMap((row) => {
        const name = ROWS[row - 1] ?? '';
        return paid.has(name) ? [`deselected: ${name} was checked`] : [];
      }),
    ];
  },
  reached() {
    // Twenty sequences need not reach each source, so only those reached are counted.
    const reached: Record<string, number> = { payments: 0 };
    for (const { source, client_token, to_confirm } of service.world.get(checkTasks)) {
      if (!client_token.startsWith('bg-') || to_confirm) continue;
      for (const name of ['payments', source]) reached[name] = (reached[name] ?? 0) + 1;
    }
    return reached;
  },
  stop() {
    for (const window of windows) window.close();
    stopClients();
    requests.stop();
  },
});
