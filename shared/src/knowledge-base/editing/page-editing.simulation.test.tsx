import { realClock } from '../../../../service/core/clock';
import { editSessions } from '../../../../service/knowledge-base/editing/records';
import { testService } from '../../../../service/testing';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure, Weights } from '@/testing/simulation/steps';
import { withText } from './request/draft';
import { typedRequest } from './request/prompt';
import type { EditRole, EditRoleTarget } from './roles';
import { createEditRuntime, type EditRuntime } from './runtime/create-edit-runtime';
import { REQUESTS } from './runtime/role-runtime';
import { readEditSession } from './service';
import type { RequestStorage } from './storage';
import { openDisplayedPage } from './testing/displayed-page';
import { interceptRequests } from './testing/intercept-requests';
import { recordTurns } from './testing/recorded-turns';
import { simulateWindows } from './testing/simulated-windows';

/**
 * Two windows of one device and another device edit two documents of the same knowledge base. Each typed word is unique, so
 * that it can be found again: in a text box, in the conversation, or in what the assistant has saved.
 */

const PLACES = ['window', 'second window', 'other device'] as const;
type Place = (typeof PLACES)[number];
const deviceOf = (place: Place) => (place === 'other device' ? 'device 2' : 'device 1');

/** What the user can do in each place. */
const USER_ACTIONS = {
  types: 10,
  'types a request with a question': 2,
  'clears the text': 1,
  sends: 10,
  stops: 2,
  'starts a new conversation': 3,
  answers: 4,
  'leaves or returns': 4,
  'opens the other document': 2,
  'presses a button below a result': 2,
};
type UserAction = keyof typeof USER_ACTIONS;
const EVENTS = {
  'client closes': 1,
  'client restarts': 1,
  'connections break': 2,
  'an earlier version is restored': 2,
  'the page loads slowly': 2,
  'many turns follow': 1,
};
type Name = `${Place}: ${UserAction}` | keyof typeof EVENTS;
const weightIn = (place: Place, weight: number) => (place === 'window' ? weight : Math.ceil(weight / 3));
const weights = {
  ...Object.fromEntries(
    PLACES.flatMap((place) =>
      Object.entries(USER_ACTIONS).map(([action, weight]) => [
        `${place}: ${action}`,
        weightIn(place, weight),
      ]),
    ),
  ),
  ...EVENTS,
} as Weights<Name>;

const PROFILE: EditRoleTarget = {
  role: 'company_profile',
  pagePath: '/deliverables/company-profile.md',
  pageLabel: '公司画像',
};
const CUSTOMERS: EditRoleTarget = {
  role: 'ideal_customer_profile',
  pagePath: '/deliverables/ideal-customer-profile.md',
  pageLabel: '理想客户画像',
};
const DOCUMENTS = [PROFILE, CUSTOMERS];

interface Panel {
  storage: RequestStorage;
  runtime: EditRuntime;
  document: EditRoleTarget;
  isOpen: boolean;
}
interface Word {
  text: string;
  role: EditRole;
  /** The devices on which it was sent, in order. */
  sentFrom: string[];
}

const service = testService({ clock: realClock() });
const windows = simulateWindows(['device 1', 'device 2']);
let panels: Partial<Record<Place, Panel>>;
let wordCount: number;
let words: Word[];
/** The texts that stood in a text box when the user pressed send, or on the pressed button. */
let shown: Set<string>;
let requests: ReturnType<typeof interceptRequests>;
let conversations: ReturnType<typeof recordTurns>;
/** The page beside the conversation in the first window. */
let page: ReturnType<typeof openDisplayedPage>;

const draftsOf = ({ storage }: Panel) => DOCUMENTS.map(({ role }) => storage.readDraft(role).text).join('\n');
const showDocument = ({ runtime, document, isOpen }: Panel) =>
  runtime.setView({ target: isOpen ? document : null, open: isOpen });

function openWindow(place: Place): void {
  const storage = windows.open(deviceOf(place));
  const onPublished = () => void (place === 'window' && page.reload());
  const runtime = createEditRuntime({ storage, onPublished, toast: () => undefined });
  const panel = { storage, runtime, document: PROFILE, isOpen: true };
  panels[place] = panel;
  showDocument(panel);
}
/** Closes both windows of the first device. */
function closeClient(): void {
  const typed = [panels.window, panels['second window']].map((panel) => panel && draftsOf(panel)).join();
  windows.close('device 1');
  for (const place of ['window', 'second window'] as const) {
    panels[place]?.runtime.leavePage();
    delete panels[place];
  }
  // Of the texts in two windows the device keeps the last one.
  const isKept = ({ text, role }: Word) => windows.storedDraft('device 1', role).text.includes(text);
  words = words.filter((word) => !typed.includes(word.text) || isKept(word));
}
function restartClient(): void {
  closeClient();
  openWindow('window');
}

/** Adds more turns to all conversations than a snapshot contains. */
async function addTurns(): Promise<void> {
  // The service continues its turns on the next request.
  await readEditSession('wiki');
  for (const session of service.world.get(editSessions).filter(({ running }) => !running))
    for (let count = 0; count < 41; count += 1) {
      const data = { turn: (session.turn += 1), step: 1 };
      for (const type of ['turn/start', 'assistant/message', 'turn/end'])
        session.log.push({ type, seq: session.log.length + 1, time: service.world.time(), data });
    }
}

function findUserAction(place: Place, action: UserAction, failure: Failure): Action {
  const panel = panels[place];
  if (action === 'leaves or returns')
    return () => {
      if (!panel) return openWindow(place);
      panel.isOpen = !panel.isOpen;
      return showDocument(panel);
    };
  if (!panel?.isOpen) return;
  const { runtime, document } = panel;
  const { role } = document;
  const state = runtime.panel.getState().roles[role];
  if (!state) return;
  const { draft, journal, sending, rows, phase } = state;
  const isBusy = journal.running || sending !== null;
  const type = (request: string) => () => {
    const text = `w${(wordCount += 1)};`;
    words.push({ text, role, sentFrom: [] });
    runtime.updateDraft(withText(draft, draft.text + request + text));
  };
  const send = (work: () => unknown) => () => {
    requests.failNext(failure);
    void work();
  };
  switch (action) {
    case 'types':
      return type('补一段：');
    case 'types a request with a question':
      return type('问我，补一段：');
    case 'clears the text':
      return (
        draft.text !== '' &&
        (() => {
          words = words.filter(({ text }) => !draft.text.includes(text));
          runtime.updateDraft(withText(draft, ''));
        })
      );
    case 'sends':
      return (
        !isBusy &&
        draft.text.trim() !== '' &&
        send(() => {
          shown.add(typedRequest(draft.text));
          for (const { text, sentFrom } of words)
            if (draft.text.includes(text)) sentFrom.push(deviceOf(place));
          return runtime.send();
        })
      );
    case 'stops':
      return isBusy && !draft.text.trim() && send(runtime.stop);
    case 'starts a new conversation':
      return send(runtime.newChat);
    case 'answers': {
      const question = rows.find((row) => row.kind === 'question' && row.state === 'open');
      return (
        question?.kind === 'question' &&
        send(() => runtime.answer(question.callId, [{ id: 'length', selected: ['一句话'] }]))
      );
    }
    case 'opens the other document':
      return () => {
        panel.document = document === PROFILE ? CUSTOMERS : PROFILE;
        showDocument(panel);
      };
    case 'presses a button below a result': {
      const row = rows.findLast(({ kind }) => kind === 'commit');
      const button = row?.kind === 'commit' ? row.action : null;
      return button !== null && phase === 'ready' && send(() => runtime.commitAction(button));
    }
  }
}

/** Opens both documents in all windows until nothing is running any more. */
async function settle(): Promise<void> {
  requests.failNext('none');
  if (!panels.window) openWindow('window');
  for (const document of DOCUMENTS) {
    for (const panel of Object.values(panels)) {
      Object.assign(panel, { document, isOpen: true });
      showDocument(panel);
    }
    await pass(150_000);
  }
}

const isInBoxOn = (device: string | undefined, { text }: Word) =>
  Object.entries(panels).some(
    ([place, panel]) => deviceOf(place as Place) === device && draftsOf(panel).includes(text),
  );

/** Checks that each word was carried out once, or is still there. */
function findWordProblems(): (string | false)[] {
  const turns = conversations.turns();
  const countSaved = ({ text }: Word) =>
    turns.filter((turn) => turn.isSaved && turn.text.includes(text)).length;
  return words.flatMap((word) => {
    const { text, role, sentFrom } = word;
    const saved = countSaved(word);
    const isInBox = Object.values(panels).some((panel) => draftsOf(panel).includes(text));
    const conversation = service.world.get(editSessions).findLast((session) => session.role === role);
    const isInConversation = JSON.stringify(conversation?.log ?? []).includes(text);
    // The user has stopped it, and asked for something else.
    const isSuperseded = turns.some(
      (turn, index) =>
        turn.end === 'aborted' && turn.text.includes(text) && turns[index + 1]?.session === turn.session,
    );
    const lastDevice = sentFrom.at(-1);
    // If only one of several requests was carried out, nothing tells the client which one.
    const hasUnfinishedRequest = words.some(
      (other) =>
        other.role === role &&
        other.sentFrom.at(-1) === lastDevice &&
        !countSaved(other) &&
        isInBoxOn(lastDevice, other),
    );
    return [
      saved > new Set(sentFrom).size && `carried out too often: ${text} ${saved} times`,
      !saved && !isInBox && !isInConversation && !isSuperseded && `lost: ${text}`,
      saved > 0 &&
        isInBoxOn(lastDevice, word) &&
        !hasUnfinishedRequest &&
        `came back: ${text} was carried out and is in a text field`,
    ];
  });
}

simulate<Name>('page requests are carried out once and never lost', {
  weights,
  runs: 60,
  finds: [
    // The request was carried out again, or lost, when a conversation ended unseen.
    'window: types +15000 · window: sends +2000 · window: starts a new conversation (lost) +50 · client restarts +15000',
    'window: types +50 · window: sends +2000 · connections break +300 · window: starts a new conversation +50 · window: sends +50',
    'window: types a request with a question +2000 · window: sends (doneAfter504) +300 · window: sends +2000 · window: opens the other document +15000 · client restarts +2000',
    // A copy in a second window.
    'window: types +50 · second window: leaves or returns +50 · window: sends +2000 · second window: sends +2000',
    // The next request supersedes only what was stopped.
    'window: types +300 · an earlier version is restored +15000 · window: sends +50 · window: types +15000 · window: sends +2000 · window: starts a new conversation +15000',
    'window: types +15000 · window: sends +50 · an earlier version is restored +2000 · window: types +300 · window: sends +15000 · second window: leaves or returns +2000 · second window: starts a new conversation +50',
    // Changes that need a new conversation, whose start got no answer, seen by a window that was opened later.
    'second window: leaves or returns +2000 · second window: leaves or returns +50 · window: opens the other document +50 · window: starts a new conversation +2000 · an earlier version is restored +2000 · window: types +300 · window: sends +300 · second window: leaves or returns +300 · window: types +2000 · window: presses a button below a result (doneAfter504) +2000 · second window: opens the other document +300',
    'window: types +50 · window: sends +15000 · an earlier version is restored +50 · window: types +300 · window: types +15000 · window: sends +50 · window: starts a new conversation (doneAfter504) +2000 · connections break +300',
    // Sent into a conversation that the client did not know yet.
    'window: types +300 · window: sends +50 · window: starts a new conversation (lost) +50 · window: types a request with a question +300 · window: sends +50 · client restarts +300',
    // A returned request that another device has sent with other lines.
    'window: starts a new conversation +50 · other device: leaves or returns +15000 · other device: types a request with a question +300 · other device: sends +50 · connections break +300 · window: types a request with a question +50 · window: starts a new conversation +50 · window: sends +2000 · window: starts a new conversation +300 · window: sends +300 · other device: sends +300',
    'window: types a request with a question +300 · window: sends +300 · other device: leaves or returns +300 · window: types +50 · other device: starts a new conversation +15000 · other device: sends (slow) +50 · window: sends (slow) +2000',
    // The first copy of a request arrives after the second was refused.
    'window: starts a new conversation +300 · other device: leaves or returns +300 · other device: types +50 · window: types +300 · other device: sends +50 · connections break +300 · window: sends (doneAfter504) +300 · window: sends +15000',
    // Sent while the stream was interrupted, into a conversation whose start got no answer.
    'window: types +15000 · window: sends +50 · window: types +15000 · window: starts a new conversation (lost) +50 · window: sends (doneAfter504) +50 · window: types +300 · window: sends +300 · window: types +2000 · window: sends +50',
    // A returned request in front of the one that arrived.
    'window: types +15000 · window: sends +2000 · window: stops +300 · window: types +2000 · window: sends (doneAfter504) +50 · window: starts a new conversation (lost) +15000',
    // A conversation that ended after the client had left it: unfinished, and carried out.
    'window: opens the other document +15000 · window: types +50 · window: sends +50 · window: types a request with a question +50 · an earlier version is restored +2000 · window: types +15000 · window: sends +50 · window: presses a button below a result (doneAfter504) +2000 · client restarts +15000',
    'window: opens the other document +300 · window: starts a new conversation (doneAfter504) +300 · window: types +2000 · window: sends +50 · client restarts +50',
    // A page was restored before the request could be saved, and another device has saved its own.
    'other device: leaves or returns +50 · window: types +300 · other device: types +50 · second window: leaves or returns +2000 · second window: sends (doneAfter504) +50 · window: types +50 · window: sends +50 · other device: sends +300 · client closes +50 · an earlier version is restored +2000',
    // The next conversation has saved other changes.
    'other device: leaves or returns +15000 · other device: starts a new conversation (slow) +300 · other device: types +50 · other device: sends +300 · window: types +2000 · window: sends +50 · window: opens the other document +15000 · other device: types +300 · other device: sends +15000 · second window: leaves or returns +300',
    // The first request of a conversation, seen by a window that does not know it yet.
    'window: types a request with a question +50 · window: sends (slow) +300 · second window: leaves or returns +2000',
    // Sent again in the next conversation, where the first copy arrives too.
    'window: types +300 · other device: leaves or returns +50 · other device: types +2000 · window: sends +50 · other device: sends (doneAfter504) +300 · other device: starts a new conversation +2000 · other device: sends +2000',
    // Accepted by the conversation that the user has started meanwhile.
    'window: types +300 · window: sends +300 · other device: leaves or returns +15000 · window: types +300 · window: sends (slow) +2000 · window: starts a new conversation +2000 · window: sends +50',
    // The second of two requests, after the first was carried out.
    'window: types +300 · window: sends +50 · window: types +50 · window: sends +2000 · window: starts a new conversation +300',
    // Carried out after the client had closed, and followed by more turns than a snapshot contains.
    'window: types +2000 · window: sends +50 · client closes +15000 · many turns follow +300',
    // Started in the next conversation, which was replaced too.
    'window: types +300 · window: starts a new conversation +2000 · window: sends +2000 · window: types +300 · window: sends (slow) +2000 · window: starts a new conversation (slow) +50 · window: starts a new conversation +15000',
  ],

  async start() {
    service.reset();
    service.signIn('complete');
    words = [];
    shown = new Set(Object.values(REQUESTS));
    wordCount = 0;
    windows.close();
    panels = {};
    conversations = recordTurns(service.world);
    requests = interceptRequests(() => {
      conversations.followNewSessions();
      page.recordText();
    });
    page = openDisplayedPage(service.world, 'u-complete', PROFILE.pagePath);
    openWindow('window');
    await pass(500);
  },

  find(name, failure): Action {
    switch (name) {
      case 'an earlier version is restored':
        return () => void page.restoreOlderVersion();
      case 'the page loads slowly':
        return requests.slowDownNextPage;
      case 'connections break':
        return requests.breakStreams;
      case 'many turns follow':
        return addTurns;
      // A request that ends with the client cannot be told from others here.
      case 'client closes':
        return panels.window && !requests.isChanging() && closeClient;
      case 'client restarts':
        return !requests.isChanging() && restartClient;
      default: {
        const [place, action] = name.split(': ') as [Place, UserAction];
        return findUserAction(place, action, failure);
      }
    }
  },

  async problems() {
    await settle();
    const unsent = Object.values(panels)
      .flatMap(({ runtime }) => Object.values(runtime.panel.getState().roles))
      .map(({ pendingRequest }) => pendingRequest !== null && `stuck: ${pendingRequest.text} is being sent`);
    return [
      ...unsent,
      ...conversations
        .turns()
        .map(({ text }) => !shown.has(text) && `not shown: ${text} was sent, but was in no text field`),
      page.hasGoneBack() && 'older: the page has shown an older text after a newer one',
      ...findWordProblems(),
    ].filter((problem) => problem !== false);
  },

  reached() {
    const turns = conversations.turns();
    return { requests: turns.length, saved: turns.filter(({ isSaved }) => isSaved).length };
  },

  stop() {
    for (const panel of Object.values(panels)) panel.runtime.leavePage();
    requests.stop();
  },
});
