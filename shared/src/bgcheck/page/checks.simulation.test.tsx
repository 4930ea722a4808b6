import { fireEvent } from '@testing-library/react';
import { beforeAll, vi } from 'vitest';
import { currentSession } from '@/core/session/current-session';
import { trackClicks } from '@/design/overlay/repeated-click';
import { Toast } from '@/platform/toast';
import { activeCompanies } from '@/prospects/store/company-lists';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, sleep, type Action } from '@/testing/simulation/simulate';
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
import type { Checks, Confirmation } from '../state/types';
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
/** After this time, the user has seen what has changed. */
const IMPATIENCE_MS = 1000;

beforeAll(trackClicks);

let device: ReturnType<typeof openDevice>;
let requests: ReturnType<typeof failRequests>;
/** What the user has typed. A company that is typed again after its check is another order. */
let typed: string[];
/** What the user has added to the note for the files. */
let notes: string[];
/** Companies that must not be checked: those deselected in the table, and those whose check the user has cancelled. */
let deselected: Set<string>;
let checkedElsewhere: string[];
let checkedAgain: string[];
let paidBefore: Map<string, number>;
/** What was confirmed although the user had taken it back. */
let takenBack: string[];
/** What the user has confirmed last. */
let confirmed: Confirmation | null;
/** Confirmations that were answered, or shown as answered, although the user has not seen them yet. */
let unseen: string[];
let lastClick: { element: Element; place: number; at: number; company?: string };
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
  words: () => [...typed, ...notes],
  look: () => {
    const { text, note, confirmation } = device.inFront().checks.getState();
    return JSON.stringify([text, note, confirmation]);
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

/** Presses a button. Each has a place of its own, except that what appears below the pointer can be pressed by mistake. */
function click(element: Element, company = '', place = lastClick.place + 100): void {
  lastClick = { element, place, at: performance.now(), company };
  device.run(() => fireEvent.click(element, { detail: 1, clientX: place }));
}
const buttonsOfDialog = () => document.querySelectorAll<HTMLButtonElement>('[role=dialog] button');

/** The user presses without having seen the confirmation that has just opened. */
function pressUnseen({ checks, askedAt }: CheckPage, element: Element | undefined, place?: number): Action {
  if (!element || performance.now() - askedAt > IMPATIENCE_MS || lastClick.at > askedAt) return false;
  return () => {
    const { confirmation } = checks.getState();
    click(element, '', place);
    const now = checks.getState();
    if (now.confirmation !== confirmation || now.confirmSubmitting)
      unseen.push(`${confirmation?.kind} was answered`);
  };
}

const checkElsewhere = (company_name: string) =>
  createBackgroundCheckTask({
    client_token: `device-${company_name}-${checkedElsewhere.length}`,
    source: 'info',
    confirmed: true,
    companies: [{ company_name }],
  });

const rowButton = (action: string, company: string) =>
  document.querySelector(`[aria-label="${action}${company}"]:not([aria-disabled=true])`);
/** Presses "取消" again, which may have become "重试". */
function pressRowAgain(): Action {
  const { element, company = '', place, at } = lastClick;
  const button = rowButton('重试', company);
  // The button is disabled for the first second.
  if (!company || button !== element || performance.now() - at > 2 * IMPATIENCE_MS) return false;
  return () => {
    if (!paidChecks().has(company)) deselected.add(company);
    click(element, company, place);
  };
}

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
    deselected.delete(company);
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
  deselected.delete(record.company_name);
  const session = currentSession();
  const pressedAt = performance.now();
  // The user's next press may hide the notice before the list has reloaded.
  let isTold = false;
  const stopToast = Toast.subscribe(({ visible }) => (isTold ||= visible));
  await page.actions.run('retry', record);
  stopToast();
  const { confirmation, records } = page.checks.getState();
  const isOffered = confirmation?.kind === 'repeated' && confirmation.failed === record;
  const isStarted = !records?.some(
    (one) => one.record_id === record.record_id && one.status === record.status,
  );
  const isCancelledAgain = lastClick.company === record.company_name && lastClick.at > pressedAt;
  if (!isOffered && !isStarted && !isTold && !isCancelledAgain && !session.hasEnded)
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

function writeNote({ note, setNote }: Checks): void {
  notes.push(`n${notes.length};`);
  setNote(`${note} ${notes.at(-1)}`);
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
  'presses again': 4,
  'presses the page': 1,
  'leaves and returns': 2,
  'restarts the client': 1,
  'uses the other window': 2,
  retries: 2,
  'retries two': 1,
  'opens prospects': 2,
  'opens tables': 2,
  'opens cards': 4,
  'closes the dialog': 1,
  'deselects a row': 3,
  'deselects a prospect': 3,
  'removes a picture': 3,
  'removes the table': 1,
  'writes a note': 2,
  'cancels a check': 3,
  'the device sleeps': 1,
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
  if (confirmation?.kind === 'cards' && state.confirmSubmitting && confirmation !== confirmed)
    unseen.push('cards are shown as confirmed');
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
      if (state.cardStage === 'uploading') return () => writeNote(state);
      // He waits for the cards to be read.
      if (state.cardStage) return () => vi.advanceTimersByTimeAsync(10_000);
      if (!isDialog) return false;
      return view === 'prospect' ? continueWithProspects(page) : continueWithFile(state, failure);
    }
    case 'confirms': {
      const button = [...buttonsOfDialog()].at(-1);
      return (
        canAnswer &&
        !!button &&
        !button.disabled &&
        pay(failure, () => {
          takenBack.push(...findTakenBack(page));
          // Other cards can name a company that is checked already. Then he wants another check.
          if (confirmation.kind === 'cards' && confirmation !== confirmed)
            checkedAgain.push(
              ...confirmation.companies.flatMap(({ company_name: one }) =>
                paidChecks().has(one) ? one : [],
              ),
            );
          confirmed = confirmation;
          click(button);
        })
      );
    }
    case 'presses again':
      return canAnswer ? pressUnseen(page, [...buttonsOfDialog()].at(-1), lastClick.place) : pressRowAgain();
    case 'presses the page':
      return (
        canAnswer && pressUnseen(page, [...document.querySelectorAll('[data-testid=modal-backdrop]')].at(-1))
      );
    case 'cancels a check': {
      const record = records?.find((one) => rowButton('取消', one.company_name));
      return (
        isHome && !!record && (() => click(rowButton('取消', record.company_name)!, record.company_name))
      );
    }
    case 'writes a note':
      return isDialog && view === 'card' && (() => writeNote(state));
    case 'the device sleeps':
      return sleep;
    case 'cancels':
      return canAnswer && (() => void state.cancelConfirmation());
    case 'retries': {
      const record = records?.find((one) => companyRecordPrimaryAction(one) === 'retry');
      const canRetry = isHome && record !== undefined && !page.actions.isBusy(record);
      return (
        canRetry &&
        pay(failure, () => {
          deselected.delete(record.company_name);
          return page.actions.run('retry', record);
        })
      );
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
          await checkElsewhere(company);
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
      return times > ordered + countOf([...checkedElsewhere, ...checkedAgain], name);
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
function findLostNotes(): string[] {
  const sent = service.world.get(checkTasks).map(({ extra_note: note }) => note);
  const kept = [...sent, ...device.pages().map(({ checks }) => checks.getState().note)].join();
  return notes.filter((note) => !kept.includes(note)).map((note) => `lost note: ${note}`);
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
    'types +300 · types +300 · continues +300 · confirms +50 · types +50 · continues +50 · continues +2000 · confirms +2000 · confirms +2000',
    'types +300 · continues +300 · confirms +50 · confirms cards of a record +50 · types +50',
    'cancels a check +2000 · presses again +15000',
    'opens cards +300 · continues +2000 · continues +50 · continues +15000 · confirms +2000',
    'opens cards +300 · continues +2000 · continues (lost) +2000 · writes a note +300 · continues +15000 · confirms +2000',
    'opens cards +300 · continues +2000 · continues (slow) +2000 · writes a note +15000 · confirms +2000',
    'cancels a check +300 · cancels a check +15000 · retries (offline) +2000 · retries two +300 · retries two +15000',
    'cancels a check +300 · cancels a check +2000 · retries two +300 · cancels a check +2000',
  ],
  async start() {
    service.reset();
    service.signIn('complete');
    URL.createObjectURL = () => `blob:${Math.random()}`;
    URL.revokeObjectURL = () => {};
    visitor.problems.length = 0;
    [typed, checkedElsewhere, checkedAgain, deselected] = [[], [], [], new Set()];
    [takenBack, pressedInVain, notes, unseen] = [[], [], [], []];
    confirmed = null;
    lastClick = { element: document.body, place: 0, at: 0 };
    fireEvent.click(document.body, { detail: 1 });
    [isUploaded, isDialogForCards, presses] = [false, false, 0];
    requests = failRequests(
      (method, url) =>
        method === 'POST' && /\/background-check\/tasks(?:\/\d+\/(?:confirm|retry))?$/.test(url),
    );
    // Slow enough for the user to change his mind, or to press again.
    const slow = {
      '/prospect/companies/:id': 500,
      '/background-check/uploads/:id': 500,
      '/storage/*': 500,
      '/background-check/queue': 1000,
    };
    for (const [path, ms] of Object.entries(slow)) service.faults.add({ path, slow: ms });
    startRouter('/bgcheck');
    // The first one runs, so that the others can be cancelled.
    for (const company of ['Ny Oy', 'Xi Oy', 'Omikron Oy']) await checkElsewhere(company);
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
    ...findLostNotes(),
    ...unseen.map((what) => `unseen: ${what}`),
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
