import { fireEvent, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { useEffect } from 'react';
import { beforeAll, vi } from 'vitest';
import { loadEditor } from '@/design/mail-html/editor/testing/open-editor';
import { Toast, type ToastMessage } from '@/platform/toast';
import { useAuthContext } from '@/core/auth';
import { ClientStores } from '@/testing/client-stores';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { isCovered } from '@/testing/simulation/screen';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { startRouter } from '@/testing/start-router';
import { realClock } from '../../../../service/core/clock';
import { members, poolOf } from '../../../../service/outreach/pool/members';
import {
  addReview,
  companyNameOf,
  findHandoffReview,
  handoffReview,
  reviews,
} from '../../../../service/outreach/pool/reviews';
import type { StoredStep } from '../../../../service/outreach/records';
import { testService } from '../../../../service/testing';
import { useOutreachContext } from '../store';
import { BatchRunProvider } from './board/BatchRunProvider';
import { StepDraftsProvider, useStepDrafts } from './drafts/StepDraftsProvider';
import { OutreachWorkbenchView } from './layout/OutreachWorkbenchView';

const service = testService({ as: 'complete', clock: realClock() });
const AGENT = 21;
const DAY = 86_400_000;
/** Mails by company. Those of North await approval, those of South are approved. The second ones are planned for a later day. */
const MAILS = { N1: 'North', N2: 'North', S1: 'South', S2: 'South' } as const;
type Mail = keyof typeof MAILS;
type Company = (typeof MAILS)[Mail];
const KEYS = Object.keys(MAILS) as Mail[];
const mailsOf = (company: Company) => KEYS.filter((key) => MAILS[key] === company);

beforeAll(loadEditor);

/** What the user can read about a mail: its text, or the version of the rationale in its collapsed row. */
type Shown = { subject: string; body: string } | { version: string };
/** The mails that a press covers. */
interface Consent {
  keys: Mail[];
  shown: Partial<Record<Mail, Shown>>;
  isImmediate: boolean;
  /** North has replied, which the user did not know. */
  missesReply: boolean;
  at: number;
}
interface Question extends Readonly<Pick<Consent, 'keys' | 'isImmediate'>> {
  /** Whether the mails are sent at once depends on their ticks. */
  hasTicks?: true;
  /** Whether the board showed then that North has replied. */
  seesReply?: boolean;
}
interface Word {
  key: Mail;
  word: string;
  at: number;
}

let page: ReturnType<typeof render>;
let requests: ReturnType<typeof failRequests>;
let drafts: ReturnType<typeof useStepDrafts>;
let consents: Consent[];
/** What an open dialog would confirm. */
let asked: Question | null;
/** What the user has confirmed last; the notice's retry repeats it. */
let lastAsked: Question;
let lastShown: Partial<Record<Mail, Shown>>;
/** What the user has typed and neither discarded nor removed. */
let words: Word[];
/** Counts the texts that the service has written; each names its number. */
let version: number;
/** What the service had approved and sent when `observe` last looked. */
let known: Record<string, { isApproved: boolean; isNow: boolean }>;
/** Problems that `observe` has found. */
let found: string[];
interface Notice {
  message: ToastMessage;
  at: number;
  until: number;
}
let notices: Notice[];
/** Times at which the user has pressed a button. */
let presses: number[];
let reached: { approvals: number; sendings: number };
let stopFollowing: () => void;
/**
 * The texts at the service when the last batch or sending left the client. Such requests cannot carry texts, so that a mail
 * which is rewritten on the way goes out as it is then.
 */
let textsAtRequest: Partial<Record<Mail, Texts>>;
type Texts = [subject: string, body: string, rationale: string];
let batchesSent: number;
const isBatchOnItsWay = () => batchesSent > service.sent(`POST /agents/${AGENT}/outreach-pool/batch`).length;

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
      selectedCompanyId={null}
      acquireBusy={false}
      onOpenConfig={nothing}
      onToggleAgent={() => Promise.resolve(false)}
      onOpenEmailSummaryRecords={nothing}
      onOpenEmailRecords={nothing}
      onOpenProspectDetail={nothing}
      onAdjustPlan={nothing}
      onStartAcquire={nothing}
      onSummaryAgentsChange={nothing}
      onUnreadReplyCountChange={nothing}
    />
  ) : null;
}
/** When the user has signed in again after another one. */
let returnedAt = 0;
const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => words.map(({ word }) => word),
});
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

const memberOf = (company: Company) => service.world.get(members)[company === 'North' ? 0 : 1]!;
const stepOf = (key: Mail): StoredStep =>
  service.world
    .get(members)
    .flatMap(({ plan }) => plan?.steps ?? [])
    .find(({ step_key }) => step_key === key)!;
const draftOf = (key: Mail) => drafts.getState().plans[`mission-${memberOf(MAILS[key]).id}`]?.[key];
const isAwaiting = (key: Mail) => stepOf(key).status === 'AWAITING_APPROVAL';
const write = (key: Mail) => {
  version += 1;
  return {
    subject: `${key} v${version}.`,
    full_text: `<p>Text v${version}.</p>`,
    rationale: `reason v${version}.`,
  };
};
const textOf = (html: string) => html.replaceAll(/<[^>]+>/g, '').trim();

function prepareWorld() {
  const [north, south] = poolOf(service.world, AGENT).filter(
    (member) =>
      member.plan?.kind === 'step' && member.plan.steps.some(({ status }) => status === 'AWAITING_APPROVAL'),
  );
  if (!north?.plan || !south?.plan) throw new Error('two companies with mails are needed');
  service.world.set(members, [north, south]);
  service.world.set(reviews, []);
  const [sample] = north.plan.steps;
  const mail = (key: Mail, days: number): StoredStep => ({
    ...sample!,
    id: 9001 + KEYS.indexOf(key),
    step_key: key,
    status: MAILS[key] === 'South' ? 'PENDING' : 'AWAITING_APPROVAL',
    is_approved: MAILS[key] === 'South',
    send_now_since: null,
    contact_id: MAILS[key],
    contact_name: key,
    scheduled_at: new Date(Date.now() + days * DAY).toISOString(),
    ...write(key),
  });
  north.plan.steps = [mail('N1', 1), mail('N2', 4)];
  south.plan.steps = [mail('S1', 0.1), mail('S2', 4)];
  known = Object.fromEntries(KEYS.map((key) => [key, { isApproved: MAILS[key] === 'South', isNow: false }]));
}

const rowOf = (key: Mail) => screen.queryByTitle(key)?.closest<HTMLElement>('section') ?? null;
const cardOf = (company: Company) => {
  const name = companyNameOf(service.world, memberOf(company));
  return screen.queryAllByRole('article', { hidden: true }).find((card) => card.ariaLabel === name);
};
const subjectOf = (key: Mail) =>
  rowOf(key)?.querySelector<HTMLInputElement>('[aria-label="邮件主题"]') ?? null;
const editorOf = (key: Mail) =>
  (rowOf(key)?.querySelector('.ProseMirror') as unknown as { editor?: Editor } | null)?.editor;
const versionOf = (text: string) => /v\d+/.exec(text)?.[0] ?? '';

/** After the user has left the board, a notice can still repeat what he has seen there. */
function readScreen(): Partial<Record<Mail, Shown>> {
  if (screen.queryAllByRole('article', { hidden: true }).length) lastShown = {};
  for (const key of KEYS) {
    const row = rowOf(key);
    if (!row) continue;
    const [subject, editor] = [subjectOf(key), editorOf(key)];
    if (subject) lastShown[key] = { subject: subject.value.trim(), body: editor?.getText().trim() ?? '' };
    else lastShown[key] = { version: versionOf(row.textContent ?? '') };
  }
  return { ...lastShown };
}

const stateOf = ({ is_approved, send_now_since, status }: StoredStep) => ({
  isApproved: is_approved,
  isNow: send_now_since !== null || status === 'COMPLETED',
});
/** Compares what the service has approved or sent with what the user has agreed to. */
function observe() {
  for (const key of KEYS) {
    const step = stepOf(key);
    const before = known[key]!;
    const now = stateOf(step);
    known[key] = now;
    const isApproved = now.isApproved && !before.isApproved;
    const isSent = now.isNow && !before.isNow;
    if (!isApproved && !isSent) continue;
    if (isApproved) reached.approvals += 1;
    if (isSent) reached.sendings += 1;
    const covering = consents.filter(
      ({ keys, isImmediate, missesReply }) =>
        keys.includes(key) && (isImmediate || !isSent) && !(missesReply && MAILS[key] === 'North'),
    );
    const [subject, body] = [step.subject.trim(), textOf(step.full_text)];
    const isShown = ({ shown: { [key]: seen } }: Consent) =>
      // The confirmation of a sending does not show the mail; the user has read it before.
      (seen === undefined && isSent) ||
      [[subject, body, step.rationale], textsAtRequest[key] ?? []].some(([title, text, rationale]) =>
        seen && 'version' in seen
          ? // An approval restores the displayed text over a rewritten one, but not its rationale.
            [title, rationale].some((shown = '') => versionOf(shown) === seen.version)
          : seen?.subject === title && seen?.body === text,
      );
    const what = isSent ? 'sent at once' : 'approved';
    if (!covering.length) found.push(`${what} without a yes: ${key}`);
    else if (!covering.some(isShown))
      found.push(
        `${what} unseen: ${key} says "${subject} ${body}", the screen said ${JSON.stringify(covering.at(-1)?.shown[key])}`,
      );
  }
}

/** Whether something has come of a press: for each company, or for one if the dialog has named those without mails to send. */
const isDone = ({ keys, isImmediate }: Consent) => {
  const companies = [...new Set(keys.map((key) => MAILS[key]))];
  return isImmediate
    ? keys.some((key) => known[key]?.isNow)
    : companies.every((company) => mailsOf(company).some((key) => known[key]?.isApproved));
};

/** A notice that makes way for that of the user's next press has been seen, too. */
const isSeen = ({ at, until }: Notice) =>
  until - at > 2000 || presses.some((next) => next >= at && next <= until);
const tells = ({ type, text1 }: ToastMessage, consent: Consent) =>
  type !== 'success' || isDone(consent) || text1.startsWith('当前没有');

/** Another device decides. */
const elsewhere = (change: () => unknown) => () => {
  observe();
  change();
  for (const key of KEYS) known[key] = stateOf(stepOf(key));
};

const click = (button: HTMLElement | null | undefined): Action =>
  !!button &&
  !(button as HTMLButtonElement).disabled &&
  button.ariaDisabled !== 'true' &&
  !button.closest('[inert]') &&
  (() => {
    presses.push(Date.now());
    button.focus();
    fireEvent.click(button);
  });
const buttonIn = (box: HTMLElement | null | undefined, label: RegExp) =>
  [...(box?.querySelectorAll('button') ?? [])].find((button) => label.test(button.textContent ?? ''));
const ask = (failure: Failure, press: Action, consent: Question, hasDialog = false): Action =>
  press &&
  (() => {
    requests.failNext(failure);
    asked = { ...consent, seesReply: isReplyShown() };
    if (!hasDialog) agree(asked);
    return press();
  });
const replyOfNorth = () => findHandoffReview(service.world, memberOf('North'));
const isReplyShown = () => {
  const reply = replyOfNorth();
  return !!reply && !!cardOf('North')?.textContent?.includes(reply.summary);
};
function agree(question: Question) {
  asked = null;
  lastAsked = question;
  const { isImmediate, keys, seesReply } = question;
  const missesReply = !seesReply && replyOfNorth() !== undefined;
  consents.push({ isImmediate, keys: [...keys], missesReply, shown: readScreen(), at: Date.now() });
}

const WHOLE = {
  'approves all of North': 2,
  'ticks all': 2,
  'approves ticked': 2,
  'sends ticked': 2,
  confirms: 4,
  declines: 1,
  'presses the notice': 2,
  'North replies': 1,
  'leaves and returns': 1,
  'leaves the field': 1,
  'another user takes the device': 1,
  'reads fail': 1,
  'sends all of North': 1,
  'sends all of South': 2,
  'shows all of South': 1,
  'shows only pending': 1,
  'shows all companies': 1,
} as const;
const SINGLE = {
  opens: 3,
  types: 3,
  restores: 1,
  approves: 3,
  'wants at once': 1,
  cancels: 1,
  exchanges: 1,
  sends: 1,
  'service rewrites': 2,
  'elsewhere approved': 1,
  'elsewhere cancelled': 1,
} as const;
const FOR_APPROVED = new Set<string>(['sends', 'service rewrites', 'elsewhere cancelled']);
type Whole = keyof typeof WHOLE;
type Single = keyof typeof SINGLE;
type Name = Whole | `${Single} ${Mail}`;
const weights = {
  ...WHOLE,
  ...Object.fromEntries(
    KEYS.flatMap((key) =>
      Object.entries(SINGLE)
        .filter(([name]) => MAILS[key] === 'North' || FOR_APPROVED.has(name))
        .map(([name, weight]) => [`${name} ${key}`, weight]),
    ),
  ),
} as Record<Name, number>;

function findSingle(name: Single, key: Mail, failure: Failure): Action {
  const row = rowOf(key);
  const step = stepOf(key);
  const member = service.world.get(members).find(({ plan }) => plan?.steps.includes(step))!;
  const isOpen = isAwaiting(key) || step.status === 'PENDING';
  if (name === 'service rewrites')
    return (
      isOpen &&
      !member.left &&
      (() => {
        // A late approval may have arrived just now, for the text before.
        observe();
        // An approved mail changes only if the user asks for it.
        if (!isAwaiting(key)) words = words.filter((word) => word.key !== key);
        Object.assign(step, write(key));
      })
    );
  if (name === 'elsewhere approved')
    return (
      isAwaiting(key) &&
      elsewhere(() => {
        Object.assign(step, { status: 'PENDING', is_approved: true });
        // It was read there. A batch on its way sends it now if it is the company's first mail.
        if (isBatchOnItsWay()) for (const { shown } of consents) delete shown[key];
      })
    );
  if (name === 'elsewhere cancelled')
    return (
      isOpen &&
      elsewhere(() => {
        step.status = 'CANCELLED';
        // A batch names only companies. What is their first mail is decided when it arrives.
        if (isBatchOnItsWay())
          for (const { isImmediate, keys } of consents)
            if (isImmediate && keys.includes(key)) keys.push(...mailsOf(MAILS[key]));
      })
    );
  if (!row || isCovered()) return undefined;
  switch (name) {
    case 'opens':
      return !subjectOf(key) && click(row.querySelector<HTMLElement>('[aria-expanded]'));
    case 'types':
    case 'restores': {
      const [field, editor] = [subjectOf(key), editorOf(key)];
      if (!field || !editor || field.closest('[inert]')) return undefined;
      if (name === 'restores') {
        if (!/ w\d/.test(field.value + editor.getText())) return undefined;
        return () => {
          words = words.filter((word) => word.key !== key);
          field.focus();
          fireEvent.change(field, { target: { value: field.value.replaceAll(/ w\d+/g, '') } });
          const html = editor.getHTML();
          if (/ w\d/.test(html))
            editor.commands.setContent(html.replaceAll(/ w\d+/g, ''), { emitUpdate: true });
        };
      }
      const word = `w${words.length + 1}${version}`;
      return () => {
        field.focus();
        words.push({ key, word, at: Date.now() });
        if (words.length % 2) fireEvent.change(field, { target: { value: `${field.value} ${word}` } });
        else editor.commands.insertContentAt(editor.state.doc.content.size - 1, ` ${word}`);
      };
    }
    case 'approves': {
      const button = buttonIn(row, /^批准/);
      return ask(failure, click(button), {
        keys: [key],
        isImmediate: button?.textContent === '批准并立即发',
        hasTicks: true,
      });
    }
    case 'wants at once':
      return click(row.querySelector<HTMLElement>('input[type=checkbox]'));
    case 'cancels': {
      const press = click(buttonIn(row, /^取消$/));
      return (
        press &&
        (() => {
          requests.failNext(failure);
          asked = { keys: [], isImmediate: false };
          // The dialog asks if there are words; the user is told either way.
          words = words.filter((word) => word.key !== key);
          return press();
        })
      );
    }
    case 'exchanges': {
      const press = click(buttonIn(row, /^换成改写后的$/));
      return (
        press &&
        (() => {
          words = words.filter((word) => word.key !== key);
          return press();
        })
      );
    }
    case 'sends':
      return ask(failure, click(buttonIn(row, /^立即发送$/)), { keys: [key], isImmediate: true }, true);
  }
}

const labelled = (label: string) => screen.queryAllByLabelText(label).at(-1);
const tickedMails = () =>
  (['North', 'South'] as const)
    .filter(
      (company) => cardOf(company)?.querySelector<HTMLInputElement>('header input[type=checkbox]')?.checked,
    )
    .flatMap(mailsOf);
/** The first mail that can be sent to each company, as the user sees them. */
const firstsOf = (keys: readonly Mail[]) =>
  keys.filter((key) => !key.endsWith('2') || !buttonIn(rowOf(`${key[0]}1` as Mail), /^立即发送$/));

const DECLINES = /^(取消|继续编辑|暂不发送|逐条审批|×?)$/;
const dialogButtons = () => {
  const dialog = [...document.querySelectorAll('[role=dialog], [role=alertdialog]')].at(-1);
  return [...(dialog?.querySelectorAll<HTMLElement>('button, [role=button]') ?? [])];
};

function findWhole(name: Whole, failure: Failure): Action {
  switch (name) {
    case 'confirms': {
      const press = click(dialogButtons().findLast((button) => !DECLINES.test(button.textContent ?? '')));
      return (
        press &&
        (() => {
          requests.failNext(failure);
          if (asked) agree(asked);
          return press();
        })
      );
    }
    case 'declines':
      return click(dialogButtons().find((button) => DECLINES.test(button.textContent ?? '')));
    case 'presses the notice': {
      const { message, visible } = Toast.getState();
      const action = message?.props?.action;
      if (!visible || !action) return undefined;
      return () => {
        requests.failNext(failure);
        const question = asked;
        // Repeats an approval with the ticks of now. That of a mail which was approved elsewhere has disappeared.
        const isTicked = lastAsked.keys.some((key) => draftOf(key)?.isImmediate);
        if (action.label === '重试')
          agree(lastAsked.hasTicks ? { ...lastAsked, isImmediate: isTicked } : lastAsked);
        asked = question;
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
    case 'North replies': {
      const member = memberOf('North');
      return (
        !replyOfNorth() &&
        !member.left &&
        (() => addReview(service.world, handoffReview(service.world, member)))
      );
    }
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
    default:
  }
  if (isCovered()) return undefined;
  switch (name) {
    case 'approves all of North': {
      const card = cardOf('North');
      const button = buttonIn(card?.querySelector('footer'), /^(全部批准|恢复并批准)$/);
      const awaiting = mailsOf('North').filter((key) => buttonIn(rowOf(key), /^批准/));
      const isImmediate = Boolean(card?.querySelector('section input[type=checkbox]:checked'));
      return ask(
        failure,
        click(button),
        { keys: awaiting, isImmediate, hasTicks: true },
        awaiting.length > 1,
      );
    }
    case 'sends all of North':
    case 'sends all of South': {
      const company = name === 'sends all of North' ? 'North' : 'South';
      const button = buttonIn(cardOf(company), /^全部立即发送/);
      return ask(failure, click(button), { keys: firstsOf(mailsOf(company)), isImmediate: true }, true);
    }
    case 'shows all of South':
      return click(buttonIn(cardOf('South'), /^(展开全部|收起)/));
    case 'shows only pending':
    case 'shows all companies': {
      const label = name === 'shows only pending' ? /^待审批/ : /^全部/;
      return click(screen.queryAllByRole('tab').find(({ textContent }) => label.test(textContent ?? '')));
    }
    case 'ticks all':
      return click(labelled('全选') ?? buttonIn(document.body, /^全选/));
    case 'approves ticked':
      return ask(
        failure,
        click(buttonIn(document.body, /^批量批准$/)),
        { keys: tickedMails().filter((key) => buttonIn(rowOf(key), /^批准/)), isImmediate: false },
        true,
      );
    case 'sends ticked':
      return ask(
        failure,
        click(buttonIn(document.body, /^批量立即发送/)),
        { keys: firstsOf(tickedMails()), isImmediate: true },
        true,
      );
  }
}

simulate('only mails that the user has seen and approved go out, and no typed word is lost', {
  runs: 8,
  weights,
  async start() {
    service.reset();
    service.signIn('complete');
    [version, words, consents, found, notices, presses] = [0, [], [], [], [], []];
    [asked, lastAsked, lastShown] = [null, { keys: [], isImmediate: false }, {}];
    [textsAtRequest, batchesSent] = [{}, 0];
    reached = { approvals: 0, sendings: 0 };
    visitor.problems.length = 0;
    returnedAt = 0;
    prepareWorld();
    requests = failRequests((method, url) => method === 'POST' && /\/(mission|outreach-pool)\//.test(url));
    const { fetch } = globalThis;
    globalThis.fetch = async (...request) => {
      const [url, { method } = {}] = request;
      if (method === 'POST' && /send-now|\/batch/.test(url as string))
        textsAtRequest = Object.fromEntries(
          KEYS.map((key) => {
            const { subject, full_text, rationale } = stepOf(key);
            return [key, [subject, textOf(full_text), rationale]];
          }),
        );
      if (method === 'POST' && (url as string).includes('/batch')) batchesSent += 1;
      const response = await fetch(...request);
      observe();
      return response;
    };
    stopFollowing = Toast.subscribe(({ message, visible }) => {
      const last = notices.at(-1);
      if (last && last.until === Infinity && (last.message !== message || !visible)) last.until = Date.now();
      if (message && visible && last?.message !== message)
        notices.push({ message, at: Date.now(), until: Infinity });
    });
    startRouter('/outreach');
    page = render(PAGE, { wrapper: ClientStores });
    await pass(1500);
    if (!rowOf('N1')) throw new Error('the board has not opened');
  },
  find(name, failure) {
    const key = KEYS.find((one) => name.endsWith(` ${one}`));
    return key
      ? findSingle(name.slice(0, -key.length - 1) as Single, key, failure)
      : findWhole(name as Whole, failure);
  },
  problems() {
    observe();
    const lost = words.filter(({ key, word, at }) => {
      const step = stepOf(key);
      if (`${step.subject} ${step.full_text}`.includes(word)) return false;
      const draft = draftOf(key);
      if (isAwaiting(key) && `${draft?.subject} ${draft?.body}`.includes(word)) return false;
      return !notices.some(
        (notice) => notice.until > at && notice.until - notice.at > 2000 && /修改/.test(notice.message.text1),
      );
    });
    const untold = consents.filter(
      (consent) =>
        // Notices do not outlive the session.
        consent.at > returnedAt &&
        consent.keys.length > 0 &&
        !notices.some(
          (notice) => isSeen(notice) && notice.until > consent.at && tells(notice.message, consent),
        ),
    );
    return [
      ...found,
      ...visitor.problems,
      ...lost.map(({ key, word }) => `lost words: "${word}" of ${key}, which is ${stepOf(key).status}`),
      ...untold.map(({ keys }) => `untold: nothing says what became of ${keys.join()}`),
    ];
  },
  reached: () => reached,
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
    'shows only pending +300 · opens N2 +2000 · reads fail +2000 · types N2 +300 · cancels N2 +50 · confirms +2000 · types N2 +50 · presses the notice +300',
  ],
  stop() {
    page.unmount();
    stopFollowing();
    requests.stop();
  },
});
