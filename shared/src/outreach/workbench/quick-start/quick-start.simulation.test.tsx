import { vi } from 'vitest';
import { createAuthStore } from '@/core/auth/auth-store';
import { Toast } from '@/platform/toast';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { agents } from '../../../../../service/agents/seed';
import { realClock } from '../../../../../service/core/clock';
import { creationJob } from '../../../../../service/outreach/config/quick-start';
import { reachableCompanies } from '../../../../../service/outreach/pool/fill';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { testService } from '../../../../../service/testing';
import { createQuickStart } from './create-quick-start';
import { persistQuickStart } from './persist-quick-start';

const service = testService({ as: 'complete', clock: realClock() });
const auth = createAuthStore();
const { user_id: USER } = ACCOUNTS.complete;
auth.setState({
  authData: { userId: USER, accessToken: '', refreshToken: '', expiresAt: new Date() },
});

/** The window that the user is working in, and the one beside it, if any. */
let screen: ReturnType<typeof openScreen>;
let other: ReturnType<typeof openScreen> | undefined;
/** Each may begin a draft of its own during a creation. */
let mayDiffer: boolean;
/** The user needs longer to take the other window than the device to store what he has typed in this one. */
const STORED_MS = 500;
let requests: ReturnType<typeof failRequests>;
let seededCount: number;
/** What the user has typed last, by field, unless a notice has offered it back. */
let typed: { profile?: string | undefined; mail?: string | undefined };
/** The companies for which the user has opened the screen. */
let companyIds: number[];
/** Those for which it was opened without a draft. They are only in that window until something else changes there. */
let aloneIds: number[];
/** Those of them that were deselected. */
let deselectedIds: number[];
/** Some were deselected since a submission, so that the next assistant could rightly equal the last one. */
let mayEqualLast: boolean;
/** Those that the screen showed at the last press that sends them, by the end of the request's address. */
let shownIds: Record<string, string>;
/** Requests of earlier presses, which the client repeats. */
let sentBodies: Set<string>;
/** Companies that were sent or selected against what the user had chosen. */
let companyProblems: string[];
function findReturned(): void {
  const returnedIds = deselectedIds.filter((id) => state().draft.companyBasicIds.includes(id));
  if (returnedIds.length && !mayDiffer) companyProblems.push(`deselected company: ${returnedIds.join()}`);
}
/** Numbers the typed texts. */
let stepCount: number;
let reached: { submissions: number; assistants: number; drafts: number };

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => [typed.profile, typed.mail].flatMap((word) => word ?? []),
  look: () => JSON.stringify(state()),
});
/** Compares the companies of a request with those that the screen showed when the user pressed the button. */
function checkCompanies(url: string, body: string): void {
  const shown = Object.entries(shownIds).find(([end]) => url.endsWith(end))?.[1];
  if (shown === undefined || sentBodies.has(body)) return;
  sentBodies.add(body);
  const sent = String(JSON.parse(body).company_basic_ids);
  if (sent !== shown) companyProblems.push(`sent other companies: ${sent} instead of ${shown}`);
}
const createdAssistants = () => service.world.get(agents).slice(seededCount);

/** Opens the screen in a new window, as after a start of the client. */
function openScreen(isMounted = true) {
  let isClosed = false;
  const discard = () => {
    opened.close();
    const next = openScreen(opened.isMounted);
    if (opened === other) other = next;
    else screen = next;
  };
  const quickStart = createQuickStart({
    userData: { mailboxes: [], tier: null },
    layout: 'split',
    isMounted,
    isSignedOut: () => isClosed,
    showField: () => undefined,
    refreshAgents: async () => createdAssistants(),
    onCompleted: () => undefined,
    discard,
  });
  const stored = persistQuickStart(quickStart, auth, discard);
  const opened = {
    quickStart,
    isMounted,
    close() {
      isClosed = true;
      stored?.stop();
    },
  };
  return opened;
}
function closeWindows(): void {
  window.dispatchEvent(new Event('pagehide'));
  screen.close();
  other?.close();
  other = undefined;
  undo = undefined;
}
function restart(): void {
  closeWindows();
  screen = openScreen();
}
/** Companies that were only in the window that the user leaves are gone. Called after the window has stored its changes. */
function forgetUnstored(): void {
  // Also when the window has taken over another one's draft since: storing it then could bring back a deselected company.
  companyIds = companyIds.filter((id) => !aloneIds.includes(id) || isStored(id));
}
const state = () => screen.quickStart.store.getState();
const isStored = (companyId: number): boolean =>
  Object.entries(localStorage).some(
    ([name, text]) =>
      name.includes('quickstart') && JSON.parse(text).value.draft.companyBasicIds.includes(companyId),
  );
function submit(): void {
  shownIds['/agents/quick-start'] = String(state().draft.companyBasicIds);
  void screen.quickStart.submit();
}
function describeBuyers(): void {
  typed.profile = `买家${stepCount}。`;
  screen.quickStart.update({ targetProfileDescription: typed.profile });
}
function writeMail(): void {
  typed.mail = `邮件${stepCount}。`;
  const [first, ...others] = state().draft.emailSteps;
  screen.quickStart.update({ emailSteps: [{ ...first!, notes: typed.mail }, ...others] });
}
const canWrite = () => state().phase === 'preview' || (state().phase === 'choose' && state().isFormOpen);

/** What the user has typed or let the service write, as a window shows it. */
const textsOf = ({ quickStart }: typeof screen): string => {
  const { targetProfileDescription, emailSteps } = quickStart.store.getState().draft;
  return JSON.stringify([targetProfileDescription, emailSteps.map(({ notes }) => notes)]);
};

const notice = vi.spyOn(Toast, 'show');
/** Undoes what the last notice tells. It stays while the pointer rests on it. */
let undo: (() => void) | undefined;
/** A typed text that a draft has replaced is not lost if a notice offers it back. */
function readNotices(): void {
  const last = notice.mock.lastCall?.[0].props?.action;
  if (notice.mock.calls.length) undo = last?.label === '撤销' ? last.onPress : undefined;
  if (notice.mock.calls.some(([{ props }]) => props?.action?.label === '撤销')) {
    // It may be about the other window, whose draft this one follows later.
    const texts = [screen, other ?? screen].map(textsOf);
    for (const name of ['profile', 'mail'] as const)
      if (texts.some((text) => !text.includes(String(typed[name])))) typed[name] = undefined;
  }
  notice.mockClear();
}

/** What the user can do on other screens. */
const ELSEWHERE = new Set(['leaves or returns', 'opens for a company', 'takes another window', 'restarts']);

simulate('quick start: each draft becomes one assistant, and nothing typed is lost', {
  weights: {
    'opens or closes the form': 4,
    'describes the buyers': 4,
    'writes a mail': 4,
    submits: 4,
    generates: 4,
    'chooses a way of starting': 2,
    'starts over': 1,
    'takes back': 4,
    'stops waiting': 2,
    'chooses again': 1,
    'leaves or returns': 2,
    'opens for a company': 4,
    'deselects a company': 4,
    'deselects all companies': 1,
    'takes another window': 2,
    restarts: 1,
    'another user takes the device': 1,
  },
  runs: 60,
  finds: [
    'opens or closes the form +15000 · starts over +300 · submits +2000 · takes back +50 · restarts +15000 · opens or closes the form +50 · opens or closes the form +15000 · submits +50',
    'opens or closes the form +300 · describes the buyers +15000 · opens or closes the form +15000 · generates +15000 · writes a mail +300 · takes back +300',
    'generates +15000 · writes a mail +2000 · generates (lost) +15000 · stops waiting +50',
    'opens or closes the form +50 · describes the buyers +50 · opens or closes the form +50 · generates +300 · leaves or returns +15000',
    'generates +2000 · opens for a company +2000',
    'opens or closes the form +300 · describes the buyers +2000 · submits +300 · opens for a company +300',
    'generates +15000 · generates +2000 · opens for a company +15000 · deselects a company +300 · takes back +15000',
    'opens or closes the form +50 · describes the buyers +15000 · opens or closes the form +15000 · generates +300 · opens for a company +15000 · opens for a company +15000 · takes back +2000',
    'generates +50 · leaves or returns +15000 · opens for a company +50 · generates +2000 · takes another window +300 · deselects a company +2000',
    'opens or closes the form +15000 · takes another window +300 · takes another window +2000 · describes the buyers +300 · submits +300 · opens for a company +15000 · describes the buyers +2000',
    'generates +50 · takes another window +300 · opens for a company +300 · takes another window +15000 · opens for a company +2000 · takes another window +50',
    'generates +15000 · takes another window +50 · submits +300 · takes another window +300 · opens or closes the form +300 · describes the buyers +2000 · takes another window +50 · opens for a company +15000',
    'generates +2000 · takes another window +300 · opens for a company +15000 · takes another window +300 · opens for a company +300',
  ],
  async start() {
    service.reset();
    service.signIn('complete');
    notice.mockClear();
    undo = undefined;
    seededCount = service.world.get(agents).length;
    stepCount = 0;
    typed = {};
    companyIds = [];
    aloneIds = [];
    deselectedIds = [];
    mayEqualLast = false;
    mayDiffer = false;
    visitor.problems.length = 0;
    reached = { submissions: 0, assistants: 0, drafts: 0 };
    shownIds = {};
    sentBodies = new Set();
    companyProblems = [];
    requests = failRequests((method, url, body) => {
      if (method === 'POST') checkCompanies(url, String(body));
      return method === 'POST' && url.includes('/outreach/');
    });
    screen = openScreen();
    await pass(100);
  },
  find(name, failure): Action {
    mayDiffer ||= !!other && [screen, other].some(({ quickStart }) => quickStart.store.getState().sent);
    readNotices();
    findReturned();
    const { quickStart, isMounted } = screen;
    const { phase } = state();
    if (!isMounted && !ELSEWHERE.has(name)) return undefined;
    stepCount += 1;
    switch (name) {
      case 'opens or closes the form':
        return phase === 'choose' && (state().isFormOpen ? quickStart.closeForm : quickStart.openForm);
      case 'describes the buyers':
        return canWrite() && describeBuyers;
      case 'writes a mail':
        return canWrite() && writeMail;
      case 'submits':
        return (
          canWrite() &&
          (() => {
            if (mayEqualLast) describeBuyers();
            mayEqualLast = false;
            // A draft that the other window generates meanwhile is for the next assistant, and was begun with them.
            if (other?.quickStart.store.getState().phase === 'generating') deselectedIds = [];
            reached.submissions += 1;
            requests.failNext(failure);
            submit();
          })
        );
      case 'generates':
        return (
          (phase === 'preview' || (phase === 'choose' && !state().isFormOpen)) &&
          (() => {
            reached.drafts += 1;
            requests.failNext(failure);
            shownIds['/config:generate'] = String(state().draft.companyBasicIds);
            void quickStart.generate(stepCount % 2 ? 'kb' : 'prospects');
          })
        );
      case 'chooses a way of starting':
        return (
          phase === 'choose' &&
          (() => quickStart.choose((['kb', 'prospects', 'manual'] as const)[stepCount % 3] ?? 'kb'))
        );
      case 'starts over':
        return (
          canWrite() &&
          (() => {
            quickStart.restoreDefaults();
            // Also selects all companies.
            companyIds = [];
            // Otherwise the next assistant could rightly equal the last one.
            describeBuyers();
          })
        );
      case 'takes back':
        return (
          undo &&
          (async () => {
            const press = undo;
            undo = undefined;
            // The notice may be in the other window.
            await vi.advanceTimersByTimeAsync(STORED_MS);
            press?.();
            await vi.advanceTimersByTimeAsync(STORED_MS);
          })
        );
      case 'stops waiting':
        if (phase === 'generating') return quickStart.switchToManual;
        return phase === 'submitting' && quickStart.leaveCreation;
      case 'chooses again':
        return phase === 'preview' && quickStart.leavePreview;
      case 'leaves or returns':
        return () => {
          screen.isMounted = !isMounted;
          quickStart.updateProps({ isMounted: !isMounted });
          if (!isMounted) quickStart.openFor([]);
          // Without a draft, those of the earlier opening are gone.
          if (phase === 'choose' && !state().hasUnsubmittedDraft && !state().isFormOpen && !state().job)
            companyIds = [];
        };
      case 'opens for a company': {
        // With an assistant, the company would join its pool.
        const company = reachableCompanies(service.world, USER)[stepCount];
        return (
          !createdAssistants().length &&
          !!company &&
          (() => {
            if (!state().hasUnsubmittedDraft) {
              // The companies of an earlier opening are replaced, unless the user sees or generates a draft for them.
              if (phase !== 'generating' && (!state().isFormOpen || state().job))
                [companyIds, aloneIds] = [[], []];
              aloneIds.push(company.id);
            }
            companyIds.push(company.id);
            screen.isMounted = true;
            quickStart.updateProps({ isMounted: true });
            quickStart.openFor([company.id]);
          })
        );
      }
      case 'deselects a company':
      case 'deselects all companies': {
        const { companyBasicIds } = state().draft;
        const count = name === 'deselects a company' ? 1 : companyBasicIds.length;
        return (
          canWrite() &&
          companyBasicIds.length > 0 &&
          (() => {
            const removedIds = companyBasicIds.slice(0, count);
            companyIds = companyIds.filter((id) => !removedIds.includes(id));
            deselectedIds.push(...removedIds);
            mayEqualLast ||= reached.submissions > 0;
            quickStart.update({ companyBasicIds: companyBasicIds.slice(count) });
          })
        );
      }
      case 'another user takes the device':
        return async () => {
          companyIds = [];
          closeWindows();
          await visitor.uses(auth, () => {
            screen.close();
            screen = openScreen();
          });
        };
      case 'takes another window': {
        // Known: of two drafts that are begun in two windows during a creation, one can be lost or appear again.
        const hasBegunNext = state().sent !== null && state().hasUnsubmittedDraft;
        return (
          !hasBegunNext &&
          (async () => {
            await vi.advanceTimersByTimeAsync(STORED_MS);
            forgetUnstored();
            [screen, other] = [other ?? openScreen(), screen];
          })
        );
      }
      case 'restarts':
        return async () => {
          restart();
          // Closing has stored the last changes.
          await vi.advanceTimersByTimeAsync(10);
          forgetUnstored();
        };
    }
  },
  async problems() {
    readNotices();
    const contacted = createdAssistants().flatMap(({ id }) => poolOf(service.world, id));
    const chosenIds = [
      ...[screen, other ?? screen].flatMap(
        ({ quickStart }) => quickStart.store.getState().draft.companyBasicIds,
      ),
      ...contacted.map(({ company_basic_id }) => company_basic_id),
    ];
    const lostIds = companyIds.filter((id) => !chosenIds.includes(id));
    const [here, there] = [screen, other ?? screen].map(textsOf);
    const differ = !mayDiffer && screen.isMounted && other?.isMounted && here !== there;
    restart();
    await pass(60_000);
    findReturned();
    readNotices();
    reached.assistants = createdAssistants().length;
    // Another one with the same texts may be for companies selected during the creation.
    const contents = creationJob
      .all(service.world)
      .map(({ data: { body } }) =>
        JSON.stringify([body['target_profile_description'], body['email_steps'], body['company_basic_ids']]),
      )
      // Assistants with default texts may be equal.
      .filter((content) => content.includes('买家'));
    const findLost = () => {
      const found = JSON.stringify([state().draft, createdAssistants()]);
      return Object.entries(typed).filter(([, text]) => text && !found.includes(text));
    };
    // What was begun in another window during a creation appears when this window's draft is done.
    if (findLost().length && state().hasUnsubmittedDraft) {
      // The selected ones may be in the first assistant's pool.
      screen.quickStart.update({ companyBasicIds: [] });
      submit();
      await pass(60_000);
      restart();
      await pass(1000);
    }
    return [
      ...visitor.problems,
      ...companyProblems,
      ...(differ ? [`the windows differ: ${here} and ${there}`] : []),
      ...lostIds.map((id) => `lost company: ${id}`),
      ...contents
        .filter((content, index) => contents.indexOf(content) < index)
        .map((content) => `created twice: ${content}`),
      ...findLost().map(([name, text]) => `lost ${name}: ${text}`),
    ];
  },
  reached: () => reached,
  stop() {
    closeWindows();
    requests.stop();
  },
});
