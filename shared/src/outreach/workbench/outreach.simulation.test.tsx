import { render } from '@testing-library/react';
import { useEffect } from 'react';
import { beforeAll, vi } from 'vitest';
import { useAuthContext } from '@/core/auth';
import { loadEditor } from '@/design/mail-html/editor/testing/open-editor';
import { trackClicks } from '@/design/overlay/repeated-click';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { frontDialog } from '@/testing/simulation/screen';
import { pass, simulate, sleep, type Action } from '@/testing/simulation/simulate';
import type { Failure, Weights } from '@/testing/simulation/steps';
import { startRouter } from '@/testing/start-router';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { useOutreachContext } from '../store';
import { BatchRunProvider } from './board/BatchRunProvider';
import { StepDraftsProvider, useStepDrafts } from './drafts/StepDraftsProvider';
import { OutreachWorkbenchView } from './layout/OutreachWorkbenchView';
import { recordConsents } from './testing/consents';
import { rowOf } from './testing/mail-rows';
import { openPlanChat } from './testing/plan-chat';
import { MAIL_KEYS, MAILS, planMails, type Mail } from './testing/planned-mails';
import { recordNotices } from './testing/shown-notices';
import { BOARD_PRESSES, DIALOG_PRESSES, MAIL_PRESSES, simulateUser } from './testing/simulated-user';

/**
 * The user edits, approves and sends four mails on the board. Meanwhile the assistant rewrites them, a customer replies, and another
 * device approves and cancels mails, too. He also changes his mind: unticks companies, closes dialogs and presses old notices. And he is
 * impatient: he presses again where a dialog opens.
 */

const service = testService({ as: 'complete', clock: realClock() });
const AGENT = 21;

beforeAll(loadEditor);
beforeAll(trackClicks);

let page: ReturnType<typeof render>;
let drafts: ReturnType<typeof useStepDrafts>;
let requests: ReturnType<typeof failRequests>;
let mails: ReturnType<typeof planMails>;
let consents: ReturnType<typeof recordConsents>;
let notices: ReturnType<typeof recordNotices>;
let user: ReturnType<typeof simulateUser>;
let planChat: ReturnType<typeof openPlanChat>;
/** How many batches have left the client. */
let batchesSent: number;
/** When the user has signed in again after another one. */
let returnedAt: number;

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => user.words().map(({ text }) => text),
});

const ALL = {};
const nothing = () => undefined;
function Workbench() {
  const store = useStepDrafts();
  useEffect(() => void (drafts = store), [store]);
  const agents = useOutreachContext((state) => state.agents);
  const own = agents.filter(({ id }) => id === AGENT);
  return own.length ? (
    <OutreachWorkbenchView
      selectedAgentId={AGENT}
      onSelectAgentId={nothing}
      agents={own}
      initialFilter={ALL}
      onFilterChange={nothing}
      selectedCompanyId={null}
      acquireBusy={false}
      onOpenConfig={nothing}
      onToggleAgent={() => Promise.resolve(false)}
      onOpenEmailSummaryRecords={nothing}
      onOpenEmailRecords={nothing}
      onOpenProspectDetail={nothing}
      onAdjustPlan={(_, __, prompt = '') => planChat.open(prompt)}
      onStartAcquire={nothing}
      onSummaryAgentsChange={nothing}
      onUnreadReplyCountChange={nothing}
    />
  ) : null;
}
function Page() {
  const userId = useAuthContext(({ authData }) => authData?.userId ?? '');
  return (
    <StepDraftsProvider userId={userId}>
      <BatchRunProvider>
        <visitor.Watch />
        <Workbench />
      </BatchRunProvider>
    </StepDraftsProvider>
  );
}
const PAGE = <Page />;

const readTexts = () => Object.fromEntries(MAIL_KEYS.map((key) => [key, mails.textsOf(key)]));
/** Follows what leaves the client, and checks the service's decisions after each response. */
function followRequests(): void {
  const { fetch } = globalThis;
  let checkedTexts = readTexts();
  globalThis.fetch = async (...request) => {
    const [url, { method } = {}] = request;
    const isAboutBatch = (url as string).includes('/batch');
    const isBatch = method === 'POST' && isAboutBatch;
    // After the client has checked the mails of a batch, it reads the earlier batches. Meanwhile the user can change his mind.
    if (!isBatch && isAboutBatch) {
      checkedTexts = readTexts();
      await new Promise((resolve) => setTimeout(resolve, 500));
    }
    if (isBatch) consents.recordTexts(checkedTexts);
    else if (method === 'POST' && (url as string).includes('send-now')) consents.recordTexts(readTexts());
    if (isBatch) batchesSent += 1;
    if (method === 'POST' && (url as string).includes('/human-takeover')) consents.checkTakeover();
    const response = await fetch(...request);
    consents.check();
    return response;
  };
}
const isBatchOnItsWay = () => batchesSent > service.sent(`POST /agents/${AGENT}/outreach-pool/batch`).length;

const draftOf = (key: Mail) => drafts.getState().plans[`mission-${mails.memberOf(MAILS[key]).id}`]?.[key];

const MAIL_EVENTS = { 'service rewrites': 2, 'elsewhere approved': 1, 'elsewhere cancelled': 1 };
const OTHER_EVENTS = {
  'presses the notice': 2,
  'leaves the field': 1,
  'leaves and returns': 1,
  'another user takes the device': 1,
  'North replies': 1,
  'reads fail': 1,
  'the device sleeps': 4,
};
const MAIL_ACTIONS = { ...MAIL_PRESSES, ...MAIL_EVENTS };
const OTHER_ACTIONS = { ...BOARD_PRESSES, ...DIALOG_PRESSES, ...OTHER_EVENTS };
/** What can happen to the mails of South, which are approved. */
const FOR_APPROVED = new Set(['sends', 'service rewrites', 'elsewhere cancelled']);
const weights = {
  ...OTHER_ACTIONS,
  ...Object.fromEntries(
    MAIL_KEYS.flatMap((key) =>
      Object.entries(MAIL_ACTIONS)
        .filter(([name]) => MAILS[key] === 'North' || FOR_APPROVED.has(name))
        .map(([name, weight]) => [`${name} ${key}`, weight]),
    ),
  ),
} as Weights<keyof typeof OTHER_ACTIONS | `${keyof typeof MAIL_ACTIONS} ${Mail}`>;

const isIn = <Name extends string>(actions: Record<Name, number>, name: string): name is Name =>
  name in actions;

function findMailEvent(name: keyof typeof MAIL_EVENTS, key: Mail): Action {
  const step = mails.stepOf(key);
  const isPlanned = mails.isAwaiting(key) || step.status === 'PENDING';
  switch (name) {
    case 'service rewrites':
      return (
        isPlanned &&
        !mails.memberOf(MAILS[key]).left &&
        (() => {
          // A late approval may have arrived just now, for the text before.
          consents.check();
          // An approved mail changes only if the user asks for it.
          if (!mails.isAwaiting(key)) user.forgetWords(key);
          mails.rewrite(key);
        })
      );
    case 'elsewhere approved':
      return (
        mails.isAwaiting(key) &&
        (() => {
          consents.decideElsewhere(() => Object.assign(step, { status: 'PENDING', is_approved: true }));
          // The batch sends it now if it is the company's first mail.
          if (isBatchOnItsWay()) consents.readElsewhere(key);
        })
      );
    case 'elsewhere cancelled':
      return (
        isPlanned &&
        (() => {
          consents.decideElsewhere(() => Object.assign(step, { status: 'CANCELLED' }));
          // A batch names only companies. What is their first mail is decided when it arrives.
          if (isBatchOnItsWay()) consents.extendToCompany(key);
        })
      );
  }
}

function findOtherEvent(name: keyof typeof OTHER_EVENTS, failure: Failure): Action {
  switch (name) {
    case 'presses the notice': {
      const { message, visible } = Toast.getState();
      const action = message?.props?.action;
      if (!visible || !action) return undefined;
      return () => {
        requests.failNext(failure);
        // Repeats an approval with the ticks of now. That of a mail which was approved elsewhere has disappeared.
        if (action.label === '重试')
          consents.repeat((key) => !!draftOf(key)?.isImmediate, user.tickedMails());
        Toast.hide();
        action.onPress();
      };
    }
    case 'reads fail':
      // Not twice in a row: after an approval the client reads four times, then it believes the service's answer.
      return (
        !service.faults.list.length &&
        (() => void service.faults.add({ path: '/agents/*', method: 'GET', status: 503, times: 2 }))
      );
    case 'the device sleeps':
      // While the client looks for a lost result. Known: if readings fail just then too, it reports a failure although the mail was sent.
      return (
        !service.faults.list.length &&
        !!Toast.getState().message?.text1.startsWith('正在确认') &&
        (() => {
          sleep();
          // The network is not there yet.
          service.faults.add({
            path: '/agents/:id/outreach-pool/batch',
            method: 'GET',
            status: 503,
            times: 4,
          });
        })
      );
    case 'North replies':
      return mails.reply() === undefined && !mails.memberOf('North').left && mails.letNorthReply;
    case 'leaves and returns':
      return async () => {
        // The stores outlive the page.
        page.rerender(null);
        await vi.advanceTimersByTimeAsync(300);
        page.rerender(PAGE);
        await vi.advanceTimersByTimeAsync(800);
      };
    case 'another user takes the device':
      // Nobody signs out before he has read a notice.
      return (
        !Toast.getState().visible &&
        (async () => {
          await visitor.uses();
          returnedAt = Date.now();
        })
      );
    case 'leaves the field':
      return () => (document.activeElement as HTMLElement | null)?.blur();
  }
}

function findLostWords(): string[] {
  // While this dialog is open, the board does not load what has happened elsewhere.
  if (frontDialog()?.textContent?.startsWith('人工接管')) return [];
  return user.words().flatMap(({ key, text, at }) => {
    const { subject, full_text, status } = mails.stepOf(key);
    const draft = draftOf(key);
    const isKept =
      `${subject} ${full_text}`.includes(text) ||
      (mails.isAwaiting(key) && `${draft?.subject} ${draft?.body}`.includes(text)) ||
      notices.readSince(at).some(({ text1 }) => text1.includes('修改'));
    return isKept ? [] : [`lost words: "${text}" of ${key}, which is ${status}`];
  });
}
/** Finds presses of whose outcome the user has learnt nothing. */
function findUntold(): string[] {
  return consents.given.flatMap((consent) => {
    // Notices do not outlive the session.
    if (!consent.keys.length || consent.at <= returnedAt) return [];
    const isTold = notices
      .seenSince(consent.at)
      .some(
        ({ type, text1 }) => type !== 'success' || consents.isDone(consent) || text1.startsWith('当前没有'),
      );
    return isTold ? [] : [`untold: nothing says what became of ${consent.keys.join()}`];
  });
}
/** Finds sendings that only a failure was reported of. */
function findMisled(): string[] {
  return consents.given.flatMap((consent) => {
    const seen = notices.seenSince(consent.at);
    const isFailure = seen.some(({ type }) => type === 'error');
    // A warning can also say that only some companies were skipped, or ask the user to look for himself.
    const admitsSending = seen.some(
      ({ type, text1 }) => type === 'success' || text1.startsWith('已立即发送') || text1.includes('刷新'),
    );
    if (consent.at <= returnedAt || !consents.isSentSince(consent) || !isFailure || admitsSending) return [];
    return [`misled: ${consent.keys.join()} was sent, but "${seen.at(-1)?.text1}"`];
  });
}

simulate('only mails that the user has seen and approved go out, and no typed word is lost', {
  runs: 8,
  weights,
  finds: [
    'approves N2 (doneAfter504) +2000 · service rewrites S1 +2000 · elsewhere cancelled N1 +2000 · service rewrites S1 +2000 · North replies +2000 · service rewrites N2 +2000',
    'ticks all +2000 · elsewhere cancelled N1 +300 · service rewrites N2 +15000 · approves ticked +15000 · confirms +50 · elsewhere cancelled N2 +50',
    'approves all of North +50 · confirms (slow) +50 · service rewrites N1 +15000 · sends N1 +15000 · confirms +2000',
    'approves N2 (slow) +300 · elsewhere cancelled N2 +50',
    'ticks all +15000 · service rewrites N1 +300 · sends ticked +300 · elsewhere approved N1 +15000 · confirms +2000 · sends ticked +50 · confirms (slow) +2000 · elsewhere cancelled N1 +2000',
    'reads fail +2000 · opens N2 +2000 · types N2 +300 · elsewhere approved N2 +50 · reads fail +50 · leaves and returns +15000',
    'ticks all +2000 · sends ticked +300 · confirms +300 · elsewhere cancelled S1 +50',
    'approves N1 +2000 · ticks all +2000 · sends ticked +300 · North replies +50 · confirms +2000',
    'approves N2 (doneAfter504) +300 · leaves and returns +2000 · opens N2 +2000 · types N2 +50',
    'sends all of South +300 · reads fail +50 · confirms +2000 · cancels N1 (doneAfter504) +50 · presses the notice +15000',
    'opens N1 +300 · approves N2 +15000 · reads fail +300 · types N1 +15000 · reads fail +2000 · shows only pending +50 · elsewhere approved N1 +300',
    'wants at once N1 +300 · approves N2 +300 · elsewhere approved N1 +300 · approves all of North (offline) +50',
    'sends all of South +300 · confirms +50 · approves all of North +15000 · North replies +15000 · confirms +300',
    'ticks all +2000 · reads fail +50 · approves ticked +300 · confirms +2000 · ticks or unticks North +300 · presses the notice +15000',
    'takes over South +300 · reads fail +50 · confirms +2000 · declines +300 · presses the notice +15000',
    'reads fail +50 · takes over South +300 · confirms +50 · declines +15000 · confirms +300',
    'shows only pending +300 · opens N2 +2000 · reads fail +2000 · types N2 +300 · cancels N2 +50 · confirms +2000 · types N2 +50 · presses the notice +300',
    'approves N1 +2000 · ticks all +300 · sends ticked +300 · confirms (overloaded) +2000 · sends ticked +300 · elsewhere cancelled S1 +50 · confirms +50',
    'service rewrites N2 +2000 · approves N2 +50 · presses again +2000',
    'sends ticked +15000 · sends ticked +300 · confirms +300 · elsewhere approved N1 +300 · service rewrites S1 +2000',
  ],

  async start() {
    service.reset();
    service.signIn('complete');
    batchesSent = 0;
    returnedAt = 0;
    visitor.problems.length = 0;
    mails = planMails(service.world, AGENT);
    planChat = openPlanChat(mails);
    consents = recordConsents(mails);
    notices = recordNotices();
    requests = failRequests((method, url) => method === 'POST' && /\/(mission|outreach-pool)\//.test(url));
    user = simulateUser(mails, consents, notices, requests, planChat);
    followRequests();
    startRouter('/outreach');
    page = render(PAGE, { wrapper: ClientStores });
    await pass(1500);
    if (!rowOf('N1')) throw new Error('the board has not opened');
  },

  find(name, failure) {
    const key = MAIL_KEYS.find((one) => name.endsWith(` ${one}`));
    if (key) {
      const action = name.slice(0, -key.length - 1) as keyof typeof MAIL_ACTIONS;
      return isIn(MAIL_EVENTS, action)
        ? findMailEvent(action, key)
        : user.findMailPress(action, key, failure);
    }
    const action = name as keyof typeof OTHER_ACTIONS;
    if (isIn(BOARD_PRESSES, action)) return user.findBoardPress(action, failure);
    if (isIn(DIALOG_PRESSES, action)) return user.findDialogPress(action, failure);
    return findOtherEvent(action, failure);
  },

  problems() {
    consents.check();
    return [
      ...consents.problems,
      ...visitor.problems,
      ...findLostWords(),
      ...findUntold(),
      ...findMisled(),
      ...planChat.send(),
    ];
  },

  reached: () => consents.reached,

  stop() {
    page.unmount();
    notices.stop();
    requests.stop();
  },
});
