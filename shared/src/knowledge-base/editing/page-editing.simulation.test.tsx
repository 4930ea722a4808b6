import { realClock } from '../../../../service/core/clock';
import { listen } from '../../../../service/knowledge-base/editing/listeners';
import { editSessions } from '../../../../service/knowledge-base/editing/records';
import { testService } from '../../../../service/testing';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure, Weights } from '@/testing/simulation/steps';
import { AccountQueryCache } from '@/core/reading/account-query-cache';
import { ReadObserver } from '@/core/reading/engine';
import { pause } from '@/platform/pause';
import { fileText, filesOf } from '../../../../service/knowledge-base/files';
import {
  getKnowledgeBaseFileVersions,
  getKnowledgeBasePage,
  restoreKnowledgeBaseFileVersion,
} from '../api/client';
import type { KbPage } from '../api/records';
import { withText } from './request/draft';
import { roleOfRoute, type EditRole } from './roles';
import { createEditRuntime, type EditRuntime } from './runtime/create-edit-runtime';
import type { RequestStorage } from './storage';
import { simulateWindows } from './testing/simulated-windows';

/**
 * Two windows of one device and another device edit two documents of the same knowledge base. Each typed word is unique, so
 * that it can be found again: in a text box, in the conversation, or in what the assistant has saved.
 */

const PLACES = ['window', 'second window', 'other device'] as const;
type Place = (typeof PLACES)[number];
type Verb = keyof typeof VERBS;
type Name =
  | `${Place}: ${Verb}`
  | 'client closes'
  | 'client restarts'
  | 'connections break'
  | 'an earlier version is restored'
  | 'the page loads slowly';

const VERBS = {
  types: 10,
  'types a request with a question': 2,
  sends: 10,
  stops: 2,
  'starts a new conversation': 3,
  answers: 4,
  'leaves or returns': 4,
  'opens the other document': 2,
  'presses a button below a result': 2,
};
const weightOf = (place: Place, weight: number) => (place === 'window' ? weight : Math.ceil(weight / 3));
const weights = {
  ...Object.fromEntries(
    PLACES.flatMap((place) =>
      Object.entries(VERBS).map(([verb, weight]) => [`${place}: ${verb}`, weightOf(place, weight)]),
    ),
  ),
  'client closes': 1,
  'client restarts': 1,
  'connections break': 2,
  'an earlier version is restored': 2,
  'the page loads slowly': 2,
} as Weights<Name>;

const OVERVIEW = { deliverables: [{ kind: 'company_profile' }, { kind: 'ideal_customer_profile' }] };
const DOCUMENTS = ['company-profile', 'ideal-customer-profile'].map((slug) =>
  roleOfRoute({ pagePath: null, deliverableSlug: slug }, OVERVIEW),
);
const ROLES = ['company_profile', 'ideal_customer_profile'] as const;

const service = testService({ clock: realClock() });
const windows = simulateWindows(['device 1', 'device 2']);

interface Panel {
  storage: RequestStorage;
  runtime: EditRuntime;
  document: number;
  isOpen: boolean;
}
let panels: Partial<Record<Place, Panel>>;
let wordCount = 0;
let words: { word: string; role: EditRole }[];
/** For each word, the devices on which it was sent. */
let sentFrom: Map<string, string[]>;
let requests: ReturnType<typeof failRequests>;
let stopIntercepting: () => void;
let streams: AbortController[];
let pendingRequests: number;
let sessions: Map<string, ReturnType<typeof listen>['listener'] & { role: string }>;

const deviceOf = (place: Place) => (place === 'other device' ? 'device 2' : 'device 1');

const setView = ({ runtime, document, isOpen }: Panel) =>
  runtime.setView({ target: (isOpen && DOCUMENTS[document]) || null, open: isOpen });
function openWindow(place: Place): Panel {
  const storage = windows.open(deviceOf(place));
  const onPublished = () => void (place === 'window' && page.refetch());
  const runtime = createEditRuntime({ storage, onPublished, toast: () => undefined });
  const panel = { storage, runtime, document: 0, isOpen: true };
  panels[place] = panel;
  setView(panel);
  return panel;
}
function closeClient(): void {
  const typed = [panels.window, panels['second window']].map((panel) => panel && draftsOf(panel)).join();
  windows.close('device 1');
  for (const place of ['window', 'second window'] as const) {
    panels[place]?.runtime.leavePage();
    delete panels[place];
  }
  // Of the texts in two windows the device keeps the last one.
  const isKept = (word: string, role: EditRole) => windows.storedDraft('device 1', role).text.includes(word);
  words = words.filter(({ word, role }) => !typed.includes(word) || isKept(word, role));
}
/** The text beside the conversation, as the first window shows it. */
let page: ReadObserver<KbPage>;
const PATH = '/deliverables/company-profile.md';
/** What the page has contained, in that order. */
let contents: string[];
/** The index of the content that the window shows; -1 once it has shown an older one after a newer one. */
let shownContent: number;
let isPageSlow: boolean;
function watchPage(): void {
  const file = filesOf(service.world, 'u-complete').find(({ path }) => path === PATH);
  const text = file ? fileText(file) : '';
  if (text !== contents.at(-1)) contents.push(text);
}
const readPage = () => getKnowledgeBasePage(PATH);
function openPage(): void {
  const options = { freshForMs: 0, keepPreviousData: false, discardOnClose: false };
  page = new ReadObserver(new AccountQueryCache(), {
    key: ['page'],
    read: readPage,
    isEnabled: true,
    ...options,
  });
  page.subscribe(() => {
    const { markdown, content } = page.snapshot().response?.data ?? {};
    const text = content ?? markdown;
    watchPage();
    if (typeof text === 'string' && shownContent >= 0) shownContent = contents.indexOf(text, shownContent);
  });
}
async function restoreVersion(): Promise<void> {
  const listed = await getKnowledgeBaseFileVersions(PATH);
  const older = listed.success && listed.data.versions.find(({ current }) => !current);
  if (older) await restoreKnowledgeBaseFileVersion(PATH, older.id);
  await page.refetch();
}

/** Records what the assistant does in each conversation, also after it was replaced. */
function watchSessions() {
  const { world } = service;
  for (const { id, role } of world.get(editSessions))
    if (!sessions.has(id)) sessions.set(id, Object.assign(listen(world, id).listener, { role }));
}

/** Lets the simulator watch, delay, break and fail the requests. Returns a function to stop. */
function interceptRequests(): () => void {
  const { fetch } = globalThis;
  globalThis.fetch = (input, init) => {
    watchSessions();
    watchPage();
    const url = input instanceof Request ? input.url : String(input);
    if (isPageSlow && url.includes('/kb/read')) {
      isPageSlow = false;
      return fetch(input, init).then((response) => pause(4000).then(() => response));
    }
    if (!url.includes('/kb/edit/events')) return fetch(input, init);
    const stream = new AbortController();
    streams.push(stream);
    init?.signal?.addEventListener('abort', () => stream.abort());
    return fetch(input, { ...init, signal: stream.signal });
  };
  requests = failRequests((method, url) => method === 'POST' && url.includes('/kb/edit/'));
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method !== 'POST') return send(input, init);
    pendingRequests += 1;
    try {
      return await send(input, init);
    } finally {
      pendingRequests -= 1;
    }
  };
  return () => {
    requests.stop();
    globalThis.fetch = fetch;
  };
}

interface Turn {
  session: string;
  text: string;
  isSaved: boolean;
  end: string | undefined;
}
interface Frame {
  type?: string;
  status?: string;
  event?: { type: string; data: { content: { text: string }[]; reason: { kind: string } } };
}
function turnsOf(session: string, frames: readonly Frame[]): Turn[] {
  const turns: Turn[] = [];
  for (const { type, status, event } of frames) {
    const last = turns.at(-1);
    if (event?.type === 'user/message')
      turns.push({ session, text: event.data.content[0]?.text ?? '', isSaved: false, end: undefined });
    else if (type === 'edit.commit' && last && status === 'committed') last.isSaved = true;
    else if (event?.type === 'turn/end' && last) last.end = event.data.reason.kind;
  }
  return turns;
}

const draftsOf = ({ storage }: Panel) => ROLES.map((role) => storage.readDraft(role).text).join('\n');
const turns = () => [...sessions].flatMap(([id, { frames }]) => turnsOf(id, frames));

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
    // Started in the next conversation, which was replaced too.
    'window: types +300 · window: starts a new conversation +2000 · window: sends +2000 · window: types +300 · window: sends (slow) +2000 · window: starts a new conversation (slow) +50 · window: starts a new conversation +15000',
  ],

  async start() {
    service.reset();
    service.signIn('complete');
    words = [];
    wordCount = 0;
    sentFrom = new Map();
    sessions = new Map();
    streams = [];
    pendingRequests = 0;
    contents = [];
    shownContent = 0;
    isPageSlow = false;
    windows.close();
    panels = {};
    stopIntercepting = interceptRequests();
    openPage();
    openWindow('window');
    await pass(500);
  },

  find(name, failure: Failure): Action {
    if (name === 'an earlier version is restored') return () => void restoreVersion();
    if (name === 'the page loads slowly') return () => (isPageSlow = true);
    if (name === 'connections break') return () => streams.splice(0).forEach((stream) => stream.abort());
    // A request that ends with the client cannot be told from others here.
    if (name === 'client closes') return panels.window && !pendingRequests && closeClient;
    if (name === 'client restarts')
      return (
        !pendingRequests &&
        (() => {
          closeClient();
          openWindow('window');
        })
      );
    const [place, verb] = name.split(': ') as [Place, Verb];
    const panel = panels[place];
    if (verb === 'leaves or returns')
      return () => {
        if (!panel) return openWindow(place);
        panel.isOpen = !panel.isOpen;
        return setView(panel);
      };
    if (!panel?.isOpen) return;
    const { runtime } = panel;
    const role = ROLES[panel.document];
    const state = role && runtime.panel.getState().roles[role];
    if (!state) return;
    const { draft, journal, sending, rows, phase } = state;
    const isBusy = journal.running || sending !== null;
    const type = (text: string) => () => {
      const word = `w${(wordCount += 1)};`;
      words.push({ word, role });
      runtime.updateDraft(withText(draft, draft.text + text + word));
    };
    const send = (work: () => unknown) => () => {
      requests.failNext(failure);
      void work();
    };
    switch (verb) {
      case 'types':
        return type('补一段：');
      case 'types a request with a question':
        return type('问我，补一段：');
      case 'sends':
        return (
          !isBusy &&
          draft.text.trim() !== '' &&
          send(() => {
            for (const { word } of words)
              if (draft.text.includes(word))
                sentFrom.set(word, [...(sentFrom.get(word) ?? []), deviceOf(place)]);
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
          panel.document = 1 - panel.document;
          setView(panel);
        };
      case 'presses a button below a result': {
        const row = rows.findLast(({ kind }) => kind === 'commit');
        const action = row?.kind === 'commit' ? row.action : null;
        return action !== null && phase === 'ready' && send(() => runtime.commitAction(action));
      }
    }
  },

  async problems() {
    requests.failNext('none');
    if (!panels.window) openWindow('window');
    for (const document of [0, 1]) {
      for (const panel of Object.values(panels)) {
        Object.assign(panel, { document, isOpen: true });
        setView(panel);
      }
      await pass(150_000);
    }
    const savedTexts = turns().flatMap(({ isSaved, text }) => (isSaved ? text : []));
    const countSaved = (word: string) => savedTexts.filter((text) => text.includes(word)).length;
    const textsOf = (device: string | undefined) =>
      Object.entries(panels)
        .filter(([place]) => deviceOf(place as Place) === device)
        .map(([, panel]) => draftsOf(panel))
        .join('\n');
    /** Words that the device has sent, that were not carried out, and that it shows in a text box. */
    const unfinishedOn = (device: string | undefined) =>
      words.filter(
        ({ word }) =>
          sentFrom.get(word)?.at(-1) === device && !countSaved(word) && textsOf(device).includes(word),
      );
    return [
      ...Object.values(panels)
        .flatMap(({ runtime }) => Object.values(runtime.panel.getState().roles))
        .map(({ pendingUser }) => pendingUser !== null && `stuck: ${pendingUser.text} is being sent`),
      shownContent < 0 && 'older: the page has shown an older text after a newer one',
      ...words.flatMap(({ word, role }) => {
        const saved = countSaved(word);
        const devices = sentFrom.get(word) ?? [];
        const isInBox = Object.values(panels).some((panel) => draftsOf(panel).includes(word));
        const current = service.world.get(editSessions).findLast((session) => session.role === role);
        const isShown = JSON.stringify(current?.log ?? []).includes(word);
        // The user has stopped it, and asked for something else.
        const isSuperseded = turns().some(
          ({ session, text, end }, index, all) =>
            end === 'aborted' && text.includes(word) && all[index + 1]?.session === session,
        );
        return [
          saved > new Set(devices).size && `carried out too often: ${word} ${saved} times`,
          !saved && !isInBox && !isShown && !isSuperseded && `lost: ${word}`,
          saved > 0 &&
            textsOf(devices.at(-1)).includes(word) &&
            // If only one of several requests was carried out, nothing tells which one.
            !unfinishedOn(devices.at(-1)).some((other) => other.role === role) &&
            `came back: ${word} was carried out and is in a text field`,
        ];
      }),
    ].filter((problem) => problem !== false);
  },

  reached: () => ({
    requests: turns().length,
    saved: turns().filter(({ isSaved }) => isSaved).length,
  }),

  stop() {
    for (const panel of Object.values(panels)) panel.runtime.leavePage();
    for (const stream of streams) stream.abort();
    stopIntercepting();
  },
});
