import { vi } from 'vitest';
import { currentSession } from '@/core/session/current-session';
import { Toast } from '@/platform/toast';
import { activeCompanies } from '@/prospects/store/company-lists';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { freeChecksUsed } from '../../../../service/background-check/quota';
import { checkTasks } from '../../../../service/background-check/seed';
import { DAY, realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { createBackgroundCheckTask } from '../api';
import { companyRecordPrimaryAction } from '../records/actions';
import { readCompanyList } from '../rules/company-list';
import { classifyProspectBackground } from '../rules/prospects';
import { canSubmitByQueue } from '../rules/queue';
import type { BackgroundCheckCompanyInput, BackgroundCheckRecord } from '../types';
import type { Checks } from '../state/types';
import { openDevice, type CheckPage } from './testing/open-device';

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
const CARDS = ['front', 'back'].map((name) => new File([name], `${name}.png`, { type: 'image/png' }));

let device: ReturnType<typeof openDevice>;
let requests: ReturnType<typeof failRequests>;
/** What the user has typed. A company that is typed again after its check is another order. */
let typed: string[];
/** Companies of the table that must not be checked. */
let deselected: Set<string>;
let checkedElsewhere: string[];
let paidBefore: Map<string, number>;
/** What was confirmed although the user had taken it back. */
let takenBack: string[];
/** Presses of "重试" that led to nothing. Those of pages that were closed meanwhile do not count. */
let pressedInVain: { page: CheckPage; name: string }[];
/** The presses that can cost something. */
let presses: number;
/** The table is uploaded only once, since a second upload would be another order. */
let isUploaded: boolean;
/** Cards and tables have the same dialog. */
let isDialogForCards: boolean;

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => typed,
  look: () => {
    const { text, confirmation } = device.inFront().checks.getState();
    return JSON.stringify([text, confirmation]);
  },
});

/** The number of paid checks of each company. */
function paidChecks(): Map<string, number> {
  const paid = new Map<string, number>();
  for (const { items, user_id, to_confirm } of service.world.get(checkTasks))
    for (const { company_name: name, status } of items)
      if (user_id === USER && !to_confirm && !['failed', 'canceled', 'skipped'].includes(status))
        paid.set(name, (paid.get(name) ?? 0) + 1);
  return paid;
}
const checkedNames = () =>
  service.world.get(checkTasks).flatMap(({ items }) => items.map((item) => item.company_name));
const countOf = (names: readonly string[], name: string) => names.filter((other) => other === name).length;
/** The lines of a page's text box. */
const linesOf = ({ checks }: CheckPage) =>
  checks
    .getState()
    .text.split('\n')
    .map((line) => line.trim());

/** A request for the company has no response yet. */
const isUnderWay = (name: string): boolean =>
  localStorage.getItem('sw.requests.unanswered')?.includes(name) ?? false;
/** The company was checked, and no page is about to check it again. */
const isAnswered = (name: string): boolean =>
  checkedNames().includes(name) &&
  !device.pages().some((page) => page.checks.getState().confirmSubmitting || linesOf(page).includes(name)) &&
  !isUnderWay(name);

/** Presses a button that can cost something. */
const pay = (failure: Failure, press: () => unknown) => () => {
  presses += 1;
  // The client repeats a lost request at once. Two times out of three, that fails too.
  requests.failNext(failure, presses % 3 ? 2 : 1);
  device.run(press);
};

const type = (company: string | undefined): Action =>
  company !== undefined &&
  (() => {
    const page = device.inFront();
    typed.push(company);
    page.checks.getState().setText([...linesOf(page).filter(Boolean), company].join('\n'));
  });

/** What the open confirmation contains although the user does not see it selected. */
function findTakenBack({ checks, prospects }: CheckPage): string[] {
  const { confirmation, sheet, images } = checks.getState();
  if (confirmation?.kind === 'cards')
    return confirmation.images.filter((image) => !images.includes(image)).map((image) => image.fileName);
  const { isCompanySelected } = prospects.getState();
  const isSelected = ({ prospect_company_basic_id: id, source_row: row }: BackgroundCheckCompanyInput) =>
    confirmation?.kind === 'prospects' ? isCompanySelected(id!) : sheet?.selected.has(row!);
  if (confirmation?.kind !== 'prospects' && confirmation?.kind !== 'sheet') return [];
  return confirmation.companies.filter((company) => !isSelected(company)).map((one) => one.company_name);
}

/** Presses "重试", which must lead to a confirmation, a check or a notice unless the user signs out. */
async function retry(page: CheckPage, record: BackgroundCheckRecord) {
  const session = currentSession();
  Toast.hide();
  await page.actions.run('retry', record);
  const { confirmation, records } = page.checks.getState();
  const isOffered = confirmation?.kind === 'repeated' && confirmation.failed === record;
  const isStarted = !records?.some(
    (one) => one.record_id === record.record_id && one.status === record.status,
  );
  if (!isOffered && !isStarted && !Toast.getState().visible && !session.hasEnded)
    pressedInVain.push({ page, name: record.company_name });
}

/** Selects two prospects, then has them checked. */
function continueWithProspects({ checks, prospects }: CheckPage): Action {
  const { queue, startProspectChecks } = checks.getState();
  const { companies, selectedCompanyIds: selected, setSelectedCompanyIds } = prospects.getState();
  const next = activeCompanies(companies).find(
    (company) => classifyProspectBackground(company) === 'unchecked' && !selected.includes(company.id),
  );
  if (next && selected.length < 2) return () => setSelectedCompanyIds([...selected, next.id]);
  return canSubmitByQueue(selected.length, queue) && (() => void startProspectChecks());
}

/** Adds a card or the table, then has its companies checked. */
function continueWithFile(state: Checks, failure: Failure): Action {
  const { queue, sheet, images, uploads } = state;
  const hasCapacity = !queue || queue.remaining_companies > 0;
  if (sheet?.selected.size) return hasCapacity && (() => void state.startSheetChecks());
  if (images.length) return hasCapacity && pay(failure, state.recognizeCardImages);
  if (isDialogForCards) return () => void state.acceptDroppedFiles(CARDS);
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

/** Deselects a row of the table while at least two others stay selected. */
function deselectRow({ sheet, toggleRow }: Checks): Action {
  const row = sheet?.rows.find(({ row_no }) => sheet.selected.has(row_no));
  if (!row || !sheet || sheet.selected.size < 3) return false;
  return () => {
    const name = row.company_name;
    if (!checkedNames().includes(name) && !isUnderWay(name)) deselected.add(name);
    toggleRow(row.row_no);
  };
}

const WEIGHTS = {
  types: 4,
  'types a checked company': 1,
  'follows a link with a company': 1,
  continues: 4,
  confirms: 4,
  cancels: 1,
  'leaves and returns': 2,
  'restarts the client': 1,
  'uses the other window': 2,
  retries: 2,
  'retries two': 1,
  'opens prospects': 2,
  'opens tables': 2,
  'opens cards': 2,
  'closes the dialog': 1,
  'deselects a row': 3,
  'deselects a prospect': 3,
  'removes a picture': 3,
  'removes the table': 1,
  'confirms cards of a record': 1,
  'another device checks a company': 1,
  'the free checks are used elsewhere': 1,
  'the clock of the device changes': 1,
  'another user takes the device': 1,
  'signs out and in': 1,
};
type ActionName = keyof typeof WEIGHTS;

/** What the user can do in the window in front, and what happens elsewhere. */
function find(name: ActionName, failure: Failure): Action {
  const page = device.inFront();
  const state = page.checks.getState();
  const { confirmation, view, queue, sheet, records } = state;
  const isBusy = state.sheetReading || state.cardStage === 'recognizing';
  const isHome = !confirmation && view === 'home' && !isBusy;
  const isDialog = !confirmation && view !== 'home' && !isBusy;
  const canAnswer = confirmation !== null && !state.confirmSubmitting;
  switch (name) {
    case 'types':
      return isHome && type(NAMES.find((company) => !typed.includes(company)));
    case 'types a checked company':
      return isHome && type(typed.find(isAnswered));
    case 'follows a link with a company': {
      const company = NAMES.find((one) => !typed.includes(one));
      // The other window has the same address here.
      if (!isHome || !company || device.pages().length > 1) return false;
      return () => {
        typed.push(company);
        return device.leaveAndReturn(`/bgcheck?company=${encodeURIComponent(company)}`);
      };
    }
    case 'continues': {
      if (isHome) {
        const { companies } = readCompanyList(state.text);
        return canSubmitByQueue(companies.length, queue) && (() => state.startChecks(companies, []));
      }
      if (!isDialog || state.cardStage) return false;
      return view === 'prospect' ? continueWithProspects(page) : continueWithFile(state, failure);
    }
    case 'confirms':
      return (
        canAnswer &&
        pay(failure, () => {
          takenBack.push(...findTakenBack(page));
          return state.confirm();
        })
      );
    case 'cancels':
      return canAnswer && (() => void state.cancelConfirmation());
    case 'retries': {
      const record = records?.find((one) => companyRecordPrimaryAction(one) === 'retry');
      const canRetry = isHome && record !== undefined && !page.actions.isBusy(record);
      return canRetry && pay(failure, () => page.actions.run('retry', record));
    }
    case 'retries two': {
      const [first, second] = (records ?? []).filter(
        (one) => companyRecordPrimaryAction(one) === 'retry' && !page.actions.isBusy(one),
      );
      return isHome && !!first && !!second && (() => void [first, second].map((one) => retry(page, one)));
    }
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
    case 'closes the dialog':
      return isDialog && (() => state.switchView('home'));
    case 'deselects a row':
      return isDialog && view === 'card' && deselectRow(state);
    case 'deselects a prospect': {
      const [id] = page.prospects.getState().selectedCompanyIds;
      return (
        isDialog && view === 'prospect' && !!id && (() => page.prospects.getState().toggleCompanySelected(id))
      );
    }
    case 'removes a picture': {
      const [image] = state.images;
      return isDialog && view === 'card' && !!image && (() => state.removeCardImage(image.uri));
    }
    case 'removes the table':
      return isDialog && view === 'card' && sheet !== null && state.clearSheet;
    case 'confirms cards of a record': {
      const record = records?.find((one) => companyRecordPrimaryAction(one) === 'confirm');
      return isHome && !!record?.task_id && (() => void state.reviewCardTask(Number(record.task_id)));
    }
    case 'leaves and returns':
      return () => device.leaveAndReturn();
    case 'restarts the client':
      return device.restartClient;
    case 'uses the other window':
      return device.switchWindow;
    case 'another user takes the device':
      return () => {
        device.closeOtherWindow();
        return visitor.uses(device.inFront().auth);
      };
    case 'signs out and in':
      return () => {
        device.closeOtherWindow();
        return visitor.signsOutAndIn(device.inFront().auth);
      };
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

function findPaidTwice(): string[] {
  return [...paidChecks()]
    .filter(([name, times]) => {
      const ordered = Math.max(1, paidBefore.get(name) ?? 0, countOf(typed, name));
      return times > ordered + countOf(checkedElsewhere, name);
    })
    .map(([name, times]) => `paid twice: ${name} was checked ${times} times`);
}
function findLost(): string[] {
  const checked = checkedNames();
  const left = device.pages().flatMap(linesOf);
  return typed
    .filter((name) => countOf(checked, name) + Number(left.includes(name)) < countOf(typed, name))
    .map((name) => `lost: ${name} is neither checked nor in the text box`);
}
function findDeselected(): string[] {
  const paid = paidChecks();
  return [...deselected].filter((name) => paid.has(name)).map((name) => `deselected: ${name} was checked`);
}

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
    'retries two +300',
    'follows a link with a company +2000 · continues +50 · confirms +15000 · leaves and returns +2000 · continues +50 · confirms +15000',
    'opens prospects +2000 · continues +50 · continues +50 · continues +50 · deselects a prospect +2000 · confirms +2000',
    'opens cards +300 · continues +50 · continues +50 · removes a picture +15000 · confirms +2000',
    'opens tables +50 · continues +15000 · uses the other window +15000 · opens tables +15000 · continues +15000 · deselects a row +15000 · uses the other window +15000 · continues +15000 · confirms +50',
    'opens tables +50 · continues +2000 · continues +2000 · uses the other window +2000 · opens tables +2000 · continues +2000 · deselects a row +2000 · uses the other window +2000 · confirms +2000',
  ],
  async start() {
    service.reset();
    service.signIn('complete');
    URL.createObjectURL = () => `blob:${Math.random()}`;
    URL.revokeObjectURL = () => {};
    visitor.problems.length = 0;
    [typed, checkedElsewhere, deselected] = [[], [], new Set()];
    [takenBack, pressedInVain] = [[], []];
    [isUploaded, isDialogForCards, presses] = [false, false, 0];
    requests = failRequests(
      (method, url) =>
        method === 'POST' && /\/background-check\/tasks(?:\/\d+\/(?:confirm|retry))?$/.test(url),
    );
    // Slow enough for the user to change his mind.
    for (const path of ['/prospect/companies/:id', '/background-check/uploads/:id', '/storage/*'])
      service.faults.add({ path, slow: 500 });
    startRouter('/bgcheck');
    paidBefore = paidChecks();
    device = openDevice();
    await pass(1000);
  },
  find,
  problems: () => [
    ...visitor.problems,
    ...takenBack.map((name) => `taken back: ${name} was confirmed`),
    ...pressedInVain
      .filter(({ page }) => device.pages().includes(page))
      .map(({ name }) => `pressed in vain: 重试 ${name}`),
    ...findPaidTwice(),
    ...findLost(),
    ...findDeselected(),
  ],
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
    device.close();
    requests.stop();
  },
});
