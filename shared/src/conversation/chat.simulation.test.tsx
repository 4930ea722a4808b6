import { AsyncLocalStorage } from 'node:async_hooks';
import { render } from '@testing-library/react';
import { vi } from 'vitest';
import { ACCOUNTS } from '../../../service/account/seed';
import { TOO_FEW_POINTS } from '@/core/errors/refused-codes';
import { agents } from '../../../service/agents/seed';
import { checkTasks } from '../../../service/background-check/seed';
import { requestAs } from '../../../service/ask';
import { answerPace, runningTurn } from '../../../service/chat/answer/turns';
import { messagesOf } from '../../../service/chat/message-store';
import { chats } from '../../../service/chat/seed';
import { HOUR, MINUTE, realClock } from '../../../service/core/clock';
import { files as libraryFiles } from '../../../service/files/seed';
import { testService } from '../../../service/testing';
import { buildAgentRunMessage } from '@/agents/model/greeting';
import type { ComposerAttachment } from '@/chat/attachments/attachment';
import { answerInterrupt } from '@/chat/interrupt-card/answer-interrupt';
import { forgetSends } from '@/chat/composer/recent-sends';
import { reEditQuestion } from '@/chat/window/bubble/actions/re-edit-question';
import type { ChatView } from '@/chat/window/chat-view';
import { applyIntent } from '@/chat/window/model/apply-intent';
import type { DraftLocation } from '@/core/storage/draft-store';
import { emptyChats } from '@/navigation/create-chat';
import { laterPart } from '@/platform/later-part';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { separateWindows, sleep } from '@/testing/simulation/windows';
import { navigation as router } from '@/routing/navigation';
import { startRouter } from '@/testing/start-router';
import { setLastPrompt } from './last-prompt';
import type { ChatMessage, SearchOptions } from './types';
import { findComposerInterrupt } from './interrupts';
import { isUnsent } from './messages/unsent-messages';
import { loadConnectionModule } from './stream/chat-streams';
import { announceRequests } from './testing/announce-requests';
import { SimulatedClient } from './testing/simulated-client';
// The client loads these on demand, which takes real time. They must be there before simulated time passes.
import '@/chat/composer/persist-attachments';
import '@/navigation/persist-chat-drafts';
import './notices/completion-notice';
import './stream/connection-module';

// All windows share this module here, and would hear of a changed draft in the name of the one that has changed it. Their timers
// would then end with that window.
vi.mock(import('@/core/storage/draft-store'), async (load) => {
  const original = await load();
  return {
    ...original,
    openDraftStore<Entry>(location: DraftLocation) {
      const store = original.openDraftStore<Entry>(location);
      const subscribe: typeof store.subscribe = (onChange) =>
        store.subscribe(AsyncLocalStorage.bind(onChange));
      return { ...store, subscribe };
    },
  };
});

/**
 * A user asks questions and starts searches for buyers, in up to two windows and on a phone. Each question is unique, so that it
 * can be found again: at the service, in a text box, or among the messages that failed.
 */

/** They get a short answer, one that asks before it spends points, and a long one. */
const QUESTIONS = ['付款', '对 Nordwind Leuchten GmbH 做背调', '写一篇很长的指南'];
/** The agent that searches, and the message that starts each of its searches. */
const AGENT = 7;
const SEARCH = buildAgentRunMessage();

/** The beginning of the names of companies and files that the user adds to his questions. */
const COMPANY = 'Fabrik-';

const clock = realClock();
const service = testService({
  as: 'complete',
  clock,
  // Without old chats, which are large.
  seed(world) {
    world.set(checkTasks, []);
    world.set(chats, []);
    world.set(libraryFiles, []);
    for (const agent of world.get(agents)) agent.schedule_chat_id = null;
    world.get(answerPace).pace = 0.2;
  },
});

/** Renders nothing. Mounting it lets the client load the code that it needs after the first screen. */
const LaterPart = laterPart(async () => () => null);

/** All open windows, and the one that the user is working in. */
let clients: SimulatedClient[];
let client: SimulatedClient;
/** All questions that the user has typed. */
let asked: string[];
/** How many searches the user has seen starting, and how many he has asked for. */
let searches: {
  seen: number;
  wanted: number;
  starting: number;
  /** Those that did not start although nothing prevented it. */
  unstarted: number;
  /** How often the user did something that may prevent it. */
  disturbances: number;
};
const CARRIED_OUT = new Set<Failure>(['none', 'lost', 'slow', 'doneAfter504']);
const DISTURBING = new Set([
  'loads the page again',
  'signs out or in',
  'another user takes the device',
  'loses the connection',
  'is offline',
]);
let wasReloaded: boolean;
let requests: ReturnType<typeof failRequests>;
/** Undo what `start` has replaced in the browser, in this order. */
let cleanups: (() => void)[];

/** A window's messages, and the companies and files in its text boxes. */
const attachedIn = ({ session, account: { composer } }: SimulatedClient) => [
  session.messages.chats(),
  [...composer.linkedItems.all()],
  composer.attachments.getState(),
];
/** A message as the user sees it before he sends it. */
const contentOf = ({ message, files, quotes }: Content): string =>
  JSON.stringify([message, files?.map(({ key }) => key) ?? [], quotes?.map(({ id }) => id) ?? []]);
interface Content {
  message?: string;
  files?: readonly { key: string }[] | undefined;
  quotes?: readonly { id: number }[] | null | undefined;
}

/** Another user of the device, who must see none of the questions. */
const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => [...asked, ...(attachedCount ? [COMPANY] : [])],
  look: () => {
    const { drafts, conversations, chatInput } = client.account.stores.navigation.getState();
    const address = decodeURIComponent(window.location.hash);
    return JSON.stringify([address, drafts, conversations, chatInput, attachedIn(client)]);
  },
});

/** Whether a request creates a chat or sends a message. Only these fail. */
const isSending = (method: string, url: string) =>
  method === 'POST' && /\/chats(\/\d+\/messages\?check=false.*)?$/.test(url);
/** Removes the token by which the service recognizes a repeated message, since a service may ignore it. */
function removeClientTokens(): () => void {
  const { fetch } = globalThis;
  globalThis.fetch = (input, init) =>
    fetch(typeof input === 'string' ? input.replace(/&client_token=[^&]*/, '') : input, init);
  return () => void (globalThis.fetch = fetch);
}

/** The questions that have left the device, and those that seem to, though the page that asked them is gone. */
let dispatched: Set<string>;
let stranded: Set<string>;
/** Those whose last attempt was refused for lack of points. */
let unpaid: Set<string>;
/** What stood in a text box or in the chat when the user pressed send, and what was sent without that. */
let shown: Set<string>;
let notShown: Set<string>;
/** How each text was sent first, and those that were sent again in another way. */
let sentWith: Map<string, string>;
let sentOtherwise: Set<string>;
/** The companies that the user has added to a text box, each with a file of the same name, and those not sent since. */
let attachedCount: number;
let attached: Set<string>;
/** The lines of the questions that the user has restored for editing. */
let restored: Set<string>;
/** What the text box contained in place of a restored question. */
let misplaced: Set<string>;
/** The user sends a message as he sees it. */
function press(message: Content): void {
  shown.add(contentOf(message));
  unpaid.delete(contentOf(message));
  for (const { id } of message.quotes ?? []) attached.delete(`${COMPANY}${id}`);
}
function followQuestions(): () => void {
  const { fetch } = globalThis;
  globalThis.fetch = async (input, init) => {
    const isQuestion = typeof input === 'string' && isSending(init?.method ?? 'GET', input);
    if (!isQuestion || typeof init?.body !== 'string') return fetch(input, init);
    const sent = JSON.parse(init.body) as Content & SearchOptions;
    const { message = '' } = sent;
    dispatched.add(message);
    if (message && !shown.has(contentOf(sent))) notShown.add(contentOf(sent));
    const { is_tendata_enabled, is_hunter_enabled, contacts_choice, execution_source } = sent;
    const options = String([is_tendata_enabled, is_hunter_enabled, contacts_choice, execution_source]);
    if ((sentWith.get(message) ?? options) !== options) sentOtherwise.add(message);
    sentWith.set(message, options);
    const response = await fetch(input, init);
    if (response.status === 402) unpaid.add(contentOf(sent));
    return response;
  };
  return () => void (globalThis.fetch = fetch);
}

const storedChats = () =>
  service.world.get(chats).filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
const storedMessages = () => storedChats().flatMap(({ id }) => messagesOf(service.world, id));
const storedQuestions = () => storedMessages().filter(({ type }) => type === 'USER');

function openWindow(): SimulatedClient {
  // Signing out leads to the chat screen, whose address names the open chat. All windows share one address here, so a second
  // window would open its chats in the first one too, and end their streams there when it is closed.
  clients[0]?.run(() => router.navigate('/bgcheck', { replace: true }));
  const opened = new SimulatedClient();
  clients.push(opened);
  return opened;
}
function closeWindow(closed: SimulatedClient): void {
  closed.close();
  clients = clients.filter((other) => other !== closed);
}
/** Lets the user continue in a window. Each knows its last clicks and prompts, but here they share the modules that do. */
function switchTo(next: SimulatedClient): void {
  client = next;
  forgetSends();
  for (const { id } of storedChats()) setLastPrompt({ id }, { text: '', isQuestion: false });
}
function loseConnections(windows: readonly SimulatedClient[]): void {
  for (const open of windows) open.loseConnections(new TypeError('network error'));
}
const notify = (open: SimulatedClient, event: 'focus' | 'online') =>
  open.run(() => window.dispatchEvent(new Event(event)));

const isSignedIn = () => client.auth.getState().isAuthenticated;
async function signIn(): Promise<void> {
  service.signIn('complete');
  await client.run(() => client.auth.getState().checkAuthStatus());
}
/** Closes the other windows and tells this one that the user signs out. */
function announceSignOut(): void {
  for (const other of clients)
    if (other !== client) {
      closeWindow(other);
      // It may not have stored yet why a question was refused.
      unpaid.clear();
    }
  window.dispatchEvent(new Event('UzoLogout'));
}

/** Notes what is still shown as being sent after a reload, although nobody has sent it. */
function findStranded(earlier: readonly ChatMessage[]): void {
  if (clients.some(({ isBusy }) => isBusy)) return;
  for (const { id, waiting, message } of client.messages)
    if (waiting && !dispatched.has(message) && earlier.some((other) => other.id === id))
      stranded.add(message);
}

async function goTwoStepsBack(): Promise<void> {
  for (let step = 0; step < 2; step++) {
    window.history.back();
    await vi.advanceTimersByTimeAsync(50);
  }
}

/** The most searches that any chat in any window shows as started. */
const countVisibleSearches = (): number =>
  Math.max(
    0,
    ...clients
      .flatMap(({ session }) => session.messages.chats())
      .map(([, list]) => list.filter((message) => message.message === SEARCH && !isUnsent(message)).length),
  );

/** Windows merge their drafts, so another message may contain this one, or be part of it. A user would not send both. */
const isPartlySent = ({ message }: ChatMessage, other: ChatMessage) =>
  other.type === 'USER' &&
  !other.failed &&
  other.message !== message &&
  (other.message.includes(message) || message.includes(other.message));

const uploadedFile = (name: string): ComposerAttachment => ({
  localUri: name,
  uri: name,
  mime_type: 'application/pdf',
  key: name,
  file: new Blob(),
  uploadStatus: 'success',
  progress: 100,
  displayName: name,
  fileSize: 1,
  kind: 'file',
});

/** What can happen. `failNext` makes the next request that sends something fail as the step demands. */
const actions = {
  /** Types a question unless one is in the text box, and sends it if possible. */
  asks(failNext: () => void): Action {
    const { composer } = client.account;
    const canSend = !client.isBusy && !composer.getState().isCreating;
    // The user does not send a restored question again, but replaces it. Windows may have merged it with another text.
    const lines = composer.text().split('\n');
    const unsent = lines.filter((line) => !restored.has(line)).join('\n');
    if (!isSignedIn() || (composer.text() && !canSend)) return false;
    return () =>
      client.run(() => {
        const question = `${QUESTIONS[asked.length % QUESTIONS.length]}，第${asked.length + 1}次`;
        if (!unsent) asked.push(question);
        composer.setText(unsent || question);
        if (!canSend) return;
        const message = composer.text().trim();
        const { attachments: files } = composer.attachments.getState();
        press({ message, files, quotes: client.chat.getState().composerQuotes });
        failNext();
        void composer.sendComposerMessage(message);
      });
  },
  'adds a company and a file'(): Action {
    if (!isSignedIn()) return false;
    return () =>
      client.run(() => {
        const id = ++attachedCount;
        const name = `${COMPANY}${id}`;
        attached.add(name);
        const company = { type: 'company_basic', id, display_name: name } as const;
        client.chat.getState().setComposerQuotes((quotes) => [...quotes, company]);
        const { change, openChatKey } = client.account.composer.attachments.getState();
        change(openChatKey, (files) => [...files, uploadedFile(name)]);
      });
  },
  retries(failNext: () => void): Action {
    // A notice offers it for other chats too.
    const chat = client.session.messages
      .chats()
      .map(([id, messages]) => {
        const isOpen = (one: ChatMessage) =>
          one.failed && !messages.some((other) => isPartlySent(one, other));
        return { id, failed: messages.find(isOpen) };
      })
      .find(({ failed }) => failed);
    const failed = chat?.failed;
    if (!failed) return false;
    return () => {
      press(failed);
      failNext();
      void client.run(() => client.chat.getState().resendMessage(chat.id, failed.id));
    };
  },
  /** Puts an earlier question into the text box, which may still contain another one. */
  'edits a question again'(): Action {
    const { account, chat, chatId, messages } = client;
    const typed = account.composer.text();
    const questions = messages.filter(({ type, failed, waiting }) => type === 'USER' && !failed && !waiting);
    const question = questions.find(({ message }) => message !== typed);
    // A rejected text to which he has added a company stays in the box, also after its message was sent again.
    const isReplaceable = questions.some(({ message }) => message === typed) && restored.has(typed);
    if (!question || (typed && !isReplaceable)) return false;
    return () =>
      client.run(() => {
        const view = { chatId } as ChatView;
        reEditQuestion({ message: question, view, chat: chat.getState() }, account.stores);
        const intent = chat.getState().consumePendingComposerIntent();
        if (intent) applyIntent(chat, account.stores.navigation, intent, { kind: 'stay' });
        for (const line of question.message.split('\n')) restored.add(line);
        if (account.composer.text() !== question.message) misplaced.add(account.composer.text());
      });
  },
  /** Accepts what an answer asks before it spends points. */
  approves(failNext: () => void): Action {
    const { messages, chatId, account, chat } = client;
    const interrupt = findComposerInterrupt(messages);
    if (!interrupt || client.isBusy) return false;
    const { messageId, interruptIndex: index, payload } = interrupt;
    const setMessages = (change: (list: ChatMessage[]) => ChatMessage[]) =>
      chat.getState().setMessages(chatId, change);
    const question = { chat_id: chatId, message_id: Number(messageId), index, payload, setMessages };
    const option = payload.options?.[0];
    return () => {
      press({ message: String(option?.value) });
      failNext();
      void client.run(() => answerInterrupt(account.stores, question, { type: 'selection', option }));
    };
  },
  stops(): Action {
    const { chatId, chat } = client;
    if (!client.isBusy || chatId <= 0) return false;
    return () => void client.run(() => chat.getState().stopChatGeneration(chatId));
  },
  /** Until the user has seen a search starting, pressing the button again asks for the same one. */
  'starts a search'(failNext: () => void, failure: Failure): Action {
    if (!isSignedIn()) return false;
    const isCarriedOut = CARRIED_OUT.has(failure);
    return () => {
      press({ message: SEARCH });
      failNext();
      searches.wanted = Math.max(searches.wanted, searches.seen + 1);
      const onAccepted = () => void (searches.seen = searches.wanted);
      const { runs } = client.account;
      // The sequence may have ended when the search does.
      const counts = searches;
      const isFirst = !counts.starting++;
      const { disturbances } = counts;
      const isOnline = clients.every(({ isOffline }) => !isOffline);
      const run = client.run(() => runs.runAgentHeadless(AGENT, { contactsChoice: 'self', onAccepted }));
      void run.then((chatId) => {
        counts.starting -= 1;
        const isPrevented = !isFirst || !isOnline || disturbances !== counts.disturbances || !isCarriedOut;
        if (chatId === null && !isPrevented) counts.unstarted += 1;
      });
    };
  },
  'opens a new chat'(): Action {
    const { navigation } = client.account.stores;
    return client.chatId > 0 && (() => client.run(() => navigation.getState().addNewChat()));
  },
  'opens the last chat'(): Action {
    const { conversations } = client.account.stores.navigation.getState();
    const last = conversations.find(({ id }) => id > 0 && id !== client.chatId);
    return last && (() => client.openChat(last.id));
  },
  'loads the page again'(): Action {
    return async () => {
      const { chatId, messages } = client;
      closeWindow(client);
      wasReloaded = true;
      // A new page would not know them.
      emptyChats.clear();
      await vi.advanceTimersByTimeAsync(300);
      switchTo(openWindow());
      await vi.advanceTimersByTimeAsync(300);
      if (chatId > 0) client.openChat(chatId);
      setTimeout(() => findStranded(messages), 2000);
    };
  },
  'takes another window'(): Action {
    return () => {
      switchTo(clients.find((other) => other !== client) ?? openWindow());
      notify(client, 'focus');
    };
  },
  'signs out or in'(): Action {
    return async () => {
      if (!isSignedIn()) return signIn();
      announceSignOut();
      await client.run(() => client.auth.getState().clearAuthData());
    };
  },
  /** He also looks at what the window showed before. */
  'another user takes the device'(): Action {
    if (!isSignedIn()) return false;
    return async () => {
      router.navigate(`/knowledge-base/search?q=${encodeURIComponent(asked.at(-1) ?? '')}`);
      router.navigate('/customer');
      router.navigate('/bgcheck');
      announceSignOut();
      await client.run(() => visitor.uses(client.auth, goTwoStepsBack));
    };
  },
  'loses the connection'(): Action {
    return () => loseConnections(clients);
  },
  'is offline'(): Action {
    return () => {
      const offline = clients;
      for (const open of offline) open.isOffline = true;
      loseConnections(offline);
      setTimeout(() => {
        for (const open of offline) {
          open.isOffline = false;
          notify(open, 'online');
        }
      }, 20_000);
    };
  },
  sleeps(): Action {
    return () => {
      for (const open of clients) open.loseConnections();
      vi.setSystemTime(Date.now() + 10 * MINUTE);
      // Makes the service notice the new time.
      clock.advance(0);
      for (const open of clients) notify(open, 'focus');
    };
  },
  /** On other systems, the timers run on. */
  'sleeps until all timers are due'(): Action {
    return async () => {
      for (const open of clients) open.loseConnections();
      await sleep(10 * MINUTE);
      for (const open of clients) notify(open, 'focus');
    };
  },
  /** The device's clock jumps ahead by an hour, or back again; the service's time stays correct. */
  'sets the clock'(): Action {
    return () => {
      const isAhead = clock.ahead < 0;
      const change = isAhead ? -HOUR : HOUR;
      vi.setSystemTime(Date.now() + change);
      clock.advance(-change);
    };
  },
  /** Until then, a message waits for the service's status before it is sent. */
  'has a slow line'(): Action {
    return () => void service.faults.add({ path: '/chats/:id/stream-status', slow: 400, times: 5 });
  },
  'runs out of points'(): Action {
    const refusal = { status: 402, code: TOO_FEW_POINTS, error: '小鱼干不足，请充值' };
    const path = '/chats/:id/messages';
    return () => void service.faults.add({ path, method: 'POST', ...refusal, times: 1 });
  },
  'asks on a phone'(): Action {
    const chat = storedChats().at(-1);
    if (!chat || runningTurn(service.world, chat.id)) return false;
    return async () => {
      const ask = requestAs(service, 'complete');
      await ask('POST', `/chats/${chat.id}/messages?check=false`, { message: '写一篇很长的指南' });
    };
  },
};

/** What the screen and the service must have in common. */
const summaryOf = (list: readonly ChatMessage[]) =>
  JSON.stringify(
    list.map(({ id, type, message, interrupts }) => [
      id,
      type,
      message.slice(0, 20),
      message.length,
      interrupts?.map((interrupt) => !!interrupt?.resume_value) ?? [],
    ]),
  );

/** Checks that the user's window shows a chat as it is stored, and that its answer has ended. */
async function findChatProblems(id: number): Promise<(string | false)[]> {
  // What one window could not send may be shown only there.
  for (const open of clients) open.openChat(id);
  await pass(5000);
  // The client may miss an approved answer that starts and ends between two polls. It reads it when the user returns.
  if (wasReloaded) {
    notify(client, 'focus');
    await pass(1000);
  }
  // After signing in or opening the chat, what can still arrive is shown as being sent for a while.
  // If the attempts had ended while offline, the message has failed, and the chat is busy while it checks for a late arrival.
  const mayArrive = ({ waiting, failed }: ChatMessage) => waiting || (failed && client.isBusy);
  if (client.messages.some(mayArrive)) await pass(40_000);
  const { messages } = client;
  const onScreen = summaryOf(messages.filter(({ failed }) => !failed));
  const stored = summaryOf(messagesOf(service.world, id));
  const isAnswering =
    client.isBusy ||
    messages.some(({ thinking, isGenerating, waiting }) => thinking || isGenerating || waiting);
  return [
    onScreen !== stored && `the screen differs: ${onScreen} instead of ${stored}`,
    isAnswering && `an answer never ends: ${JSON.stringify(messages)}`,
  ];
}

/** Checks that each question was stored once, or is still among the `unsent` texts. */
function findQuestionProblems(unsent: readonly string[]): (string | false)[] {
  const stored = storedQuestions();
  return asked.flatMap((text) => {
    const copies = stored.filter(({ message }) => message.includes(text));
    const isLost = !copies.length && !unsent.some((other) => other.includes(text));
    // After a failure, the user may have added a company to the copy in the text box.
    const isRepeated = new Set(copies.map(({ quotes }) => contentOf({ quotes }))).size < copies.length;
    return [
      isRepeated && `a question is answered again: ${text} ${copies.length} times`,
      isLost && `a question is lost: ${text}`,
    ];
  });
}
/** Checks that each question that was refused for lack of points says so, in the window where it was sent. */
function findUnexplained(): string[] {
  const failed = clients
    .flatMap(({ session }) => session.messages.chats())
    .flatMap(([, list]) => list.filter((message) => message.failed));
  return [...unpaid].filter((content) => {
    const copies = failed.filter((message) => contentOf(message) === content);
    return copies.length > 0 && !copies.some(({ refusal }) => refusal);
  });
}
const countStoredSearches = () => storedQuestions().filter(({ message }) => message === SEARCH).length;

simulate('each question is stored once or still there, and the screen equals the service', {
  weights: {
    asks: 5,
    'adds a company and a file': 1,
    retries: 3,
    'edits a question again': 1,
    approves: 3,
    stops: 1,
    'starts a search': 1,
    'opens a new chat': 1,
    'opens the last chat': 1,
    'loads the page again': 1,
    'takes another window': 1,
    'signs out or in': 1,
    'another user takes the device': 1,
    'loses the connection': 1,
    'is offline': 1,
    sleeps: 1,
    'sleeps until all timers are due': 1,
    'sets the clock': 1,
    'has a slow line': 1,
    'runs out of points': 1,
    'asks on a phone': 1,
  },
  runs: 25,

  async start() {
    clock.advance(-clock.ahead);
    service.reset();
    service.signIn('complete');
    emptyChats.clear();
    asked = [];
    visitor.problems.length = 0;
    searches = { seen: 0, wanted: 0, starting: 0, unstarted: 0, disturbances: 0 };
    wasReloaded = false;
    clients = [];
    dispatched = new Set();
    stranded = new Set();
    unpaid = new Set();
    shown = new Set();
    notShown = new Set();
    sentWith = new Map();
    sentOtherwise = new Set();
    attachedCount = 0;
    attached = new Set();
    restored = new Set();
    misplaced = new Set();
    const restoreTokens = removeClientTokens();
    requests = failRequests(isSending);
    const joinWindows = separateWindows();
    const stopFollowing = followQuestions();
    cleanups = [announceRequests(() => clients), stopFollowing, joinWindows, requests.stop, restoreTokens];
    startRouter('/bgcheck');
    render(<LaterPart />);
    await loadConnectionModule();
    switchTo(openWindow());
    await pass(1000);
  },

  find(name, failure) {
    searches.seen = Math.max(searches.seen, countVisibleSearches());
    if (DISTURBING.has(name)) searches.disturbances += 1;
    return actions[name](() => requests.failNext(failure), failure);
  },

  async problems() {
    if (!isSignedIn()) {
      await signIn();
      await pass(5000);
    }
    // The device also keeps what a closed window could not send: the next one that opens shows it.
    openWindow();
    await pass(1000);
    const drafts = clients.flatMap(({ account }) =>
      Object.values(account.stores.navigation.getState().drafts),
    );
    const chatProblems: (string | false)[] = [];
    for (const { id } of storedChats()) chatProblems.push(...(await findChatProblems(id)));
    const unsentMessages = clients
      .flatMap(({ session }) => session.messages.chats())
      .flatMap(([, list]) => list.filter(isUnsent).map(({ message }) => message));
    const started = countStoredSearches();
    const kept = JSON.stringify([storedMessages(), clients.map(attachedIn)]);
    return [
      ...visitor.problems,
      ...chatProblems,
      ...findQuestionProblems([...drafts, ...unsentMessages]),
      ...findUnexplained().map((text) => `a refused question does not say why: ${text}`),
      ...[...notShown].map((text) => `another text is sent than was shown: ${text}`),
      ...[...sentOtherwise].map((text) => `a question is sent with other options: ${text}`),
      ...[...attached].flatMap((name) => [
        !kept.includes(`"display_name":"${name}"`) && `a company is lost: ${name}`,
        !kept.includes(`"key":"${name}"`) && `a file is lost: ${name}`,
      ]),
      ...[...misplaced].map((text) => `two questions are joined: ${text}`),
      ...[...stranded].map((text) => `a question seems to be asked, but was not sent: ${text}`),
      searches.unstarted > 0 && 'a search does not start, though its chat exists',
      started > searches.wanted && `a search is paid again: ${started} instead of ${searches.wanted}`,
    ].filter((problem) => problem !== false);
  },

  reached: () => ({
    checks: storedMessages().filter(({ interrupts }) =>
      interrupts?.some((interrupt) => interrupt?.resume_value),
    ).length,
    questions: storedQuestions().length,
    refusals: unpaid.size,
    searches: countStoredSearches(),
  }),

  stop() {
    for (const open of clients) open.close();
    for (const cleanUp of cleanups) cleanUp();
  },

  finds: [
    'asks +15000 · asks (refused) +2000 · adds a company and a file +2000 · asks (lost) +15000 · retries +2000',
    'asks +50 · asks +2000 · takes another window +300 · asks +50 · edits a question again +300 · sleeps until all timers are due +50 · asks on a phone +300 · sets the clock +15000 · adds a company and a file +15000 · edits a question again +300',
    'starts a search +300 · is offline +15000 · runs out of points +2000 · asks +2000 · starts a search +15000 · retries +2000',
    'adds a company and a file +2000 · signs out or in +2000 · signs out or in +2000',
    'starts a search (doneAfter504) +2000 · sleeps until all timers are due +15000',
    'asks +15000 · has a slow line +50 · loads the page again +50 · asks +50 · loads the page again +15000',
    'runs out of points +15000 · asks (slow) +300 · asks +300 · takes another window +2000 · asks (lost) +2000 · asks +2000 · another user takes the device +15000',
    'asks +15000 · asks (lost) +300 · is offline +15000 · loads the page again +50 · asks +300',
    'asks (offline) +15000 · takes another window +15000 · asks (lost) +2000 · asks (refused) +50 · starts a search +300 · takes another window +50 · asks +300 · asks +300 · loads the page again +300 · asks (refused) +15000 · retries +15000 · retries +300',
    'sets the clock +300 · sets the clock +2000 · starts a search (doneAfter504) +2000 · signs out or in +300 · signs out or in +15000 · sets the clock +15000 · sets the clock +2000 · sets the clock +300 · starts a search (doneAfter504) +50 · signs out or in +300 · signs out or in +15000 · loads the page again +15000 · starts a search +2000 · asks +2000',
    'starts a search +15000 · sets the clock +50 · starts a search (doneAfter504) +300 · signs out or in +15000 · sets the clock +15000 · takes another window +300 · signs out or in +50 · starts a search +2000 · asks +50',
    'takes another window +2000 · asks +2000 · is offline +15000 · asks +2000 · loads the page again +300 · asks +15000 · asks +15000 · asks +300 · takes another window +2000 · opens the last chat +300 · retries +2000 · takes another window +50 · retries (doneAfter504) +2000',
    'asks +15000 · asks +15000 · asks +300 · sleeps +15000 · asks +15000 · asks +15000 · approves (doneAfter504) +50 · loads the page again +300',
    'takes another window +2000 · asks (doneAfter504) +2000 · asks +2000 · is offline +2000 · takes another window +2000 · takes another window +300 · starts a search +300 · takes another window +50 · asks +300 · asks +300 · loses the connection +15000 · is offline +300 · opens the last chat +2000 · asks +300 · asks +50 · is offline +50 · opens the last chat +2000 · asks +15000 · opens a new chat +50 · is offline +2000 · asks +2000',
    'asks +50 · takes another window +50 · asks (slow) +300 · loads the page again +50',
    'sets the clock +15000 · asks (lost) +15000 · asks (lost) +15000 · takes another window +15000 · takes another window +15000 · asks +50',
    'asks +50 · stops +50 · asks (doneAfter504) +300 · loads the page again +50 · asks +2000',
    'starts a search +15000 · starts a search (doneAfter504) +50 · loads the page again +2000 · starts a search +15000',
    'asks (slow) +2000 · takes another window +15000 · asks +2000',
    'asks (slow) +2000 · signs out or in +300 · signs out or in +15000 · asks +2000',
    'asks (slow) +2000 · asks +50 · signs out or in +15000 · signs out or in +300 · takes another window +15000 · asks +15000 · takes another window +2000 · asks +300',
    'asks +300 · asks +2000 · asks (doneAfter504) +50 · loads the page again +300 · loses the connection +2000 · retries +2000',
    'asks +15000 · takes another window +300 · opens the last chat +2000 · takes another window +50 · asks (refused) +50 · opens a new chat +15000 · takes another window +300 · asks +15000 · takes another window +300 · loads the page again +2000 · takes another window +300 · loads the page again +2000',
    'asks (refused) +2000 · asks +50 · takes another window +300 · asks +15000',
    'starts a search (slow) +2000 · takes another window +300 · starts a search +50',
    'starts a search +15000 · takes another window +2000 · opens the last chat +2000 · takes another window +2000 · starts a search (slow) +300 · takes another window +300 · starts a search +15000',
    'asks +50 · takes another window +50 · asks +50 · asks +2000 · loads the page again +2000 · opens the last chat +15000 · asks +50 · takes another window +50',
    'asks +2000 · asks (doneAfter504) +50 · is offline +2000 · asks on a phone +15000 · loads the page again +15000 · asks +50',
    'asks +50 · takes another window +15000 · asks +300 · opens the last chat +2000 · asks (slow) +50 · loads the page again +300 · opens the last chat +15000 · takes another window +15000',
    'starts a search (doneAfter504) +2000 · starts a search +2000 · asks +15000 · starts a search (doneAfter504) +50 · takes another window +300 · starts a search +50',
    'asks +50 · takes another window +300 · is offline +300 · asks +300 · sets the clock +15000 · opens the last chat +50 · asks +50 · asks +15000 · asks (refused) +2000 · retries +300 · takes another window +2000 · loads the page again +2000 · takes another window +15000 · asks (slow) +2000 · takes another window +15000 · retries +50',
    'asks +15000 · asks (refused) +2000 · takes another window +2000 · opens the last chat +2000 · retries (slow) +300 · takes another window +300 · retries +2000',
    'asks +15000 · asks (doneAfter504) +50 · loads the page again +2000 · sets the clock +2000 · sleeps +2000 · retries +50',
    'starts a search +2000 · signs out or in +15000 · signs out or in +15000 · starts a search (doneAfter504) +300 · sets the clock +2000 · starts a search +2000 · signs out or in +50 · signs out or in +15000',
    'asks (slow) +2000 · takes another window +50 · asks +50 · signs out or in +15000',
    'starts a search (lost) +2000 · starts a search (doneAfter504) +2000 · is offline +15000 · starts a search +50',
    'asks +15000 · asks (doneAfter504) +300 · asks +2000 · sleeps +50 · loads the page again +300',
    'starts a search +15000 · starts a search (doneAfter504) +2000 · is offline +2000 · takes another window +2000 · starts a search +50',
    'asks +15000 · asks +300 · takes another window +15000 · opens the last chat +2000 · asks (offline) +300 · retries (offline) +15000 · takes another window +2000 · signs out or in +300',
    'asks +15000 · asks (slow) +2000 · signs out or in +300',
    'starts a search +15000 · starts a search (doneAfter504) +300 · is offline +2000 · asks +2000 · loads the page again +50 · starts a search +50',
    'asks (lost) +300 · asks (lost) +50 · is offline +300 · stops +15000 · takes another window +2000 · takes another window +2000 · is offline +15000 · asks +300',
    'asks (slow) +300 · asks +300 · is offline +300 · sets the clock +15000 · asks +15000 · asks (doneAfter504) +2000 · sets the clock +15000 · loses the connection +15000 · asks +2000',
    'asks +15000 · asks +50 · takes another window +50 · asks +2000 · opens the last chat +300 · asks +50 · takes another window +15000 · asks (slow) +50 · takes another window +300',
    'starts a search +15000 · takes another window +300 · takes another window +15000 · takes another window +2000 · starts a search (doneAfter504) +2000 · takes another window +50 · starts a search +2000 · starts a search +2000 · asks +2000 · takes another window +2000 · starts a search +300 · takes another window +300 · is offline +50',
    'takes another window +300 · takes another window +300 · starts a search +15000 · takes another window +300 · starts a search (doneAfter504) +50 · loads the page again +50 · takes another window +50 · starts a search +50',
    'asks +2000 · asks (refused) +50 · takes another window +15000 · opens the last chat +300 · retries +50 · loads the page again +15000 · asks +50',
    'asks (lost) +300 · sets the clock +15000 · asks (doneAfter504) +300 · is offline +15000 · asks +15000',
    'asks +50 · opens a new chat +2000 · opens the last chat +2000 · asks (refused) +50 · takes another window +15000 · opens the last chat +15000 · asks +50 · asks +50 · sleeps +300 · loads the page again +300 · asks +2000 · retries +300',
    'asks +50 · asks +300 · takes another window +2000 · opens the last chat +50 · asks (offline) +15000 · loads the page again +15000 · retries +2000 · stops +2000 · asks +15000',
    'asks +15000 · runs out of points +15000 · another user takes the device +2000 · asks (slow) +2000 · takes another window +50',
    'asks +15000 · asks +15000 · edits a question again +2000 · loads the page again +15000 · edits a question again +2000',
    'asks +2000 · signs out or in +50 · has a slow line +300 · signs out or in +300 · asks +50 · another user takes the device +2000 · loads the page again +15000',
    'asks +300 · takes another window +2000 · asks +15000 · opens the last chat +50 · edits a question again +300 · is offline +50 · takes another window +300 · asks +300 · loads the page again +15000 · asks +15000',
    'asks (slow) +300 · takes another window +300 · takes another window +300 · asks +300 · loads the page again +300 · asks +2000',
    'starts a search +15000 · runs out of points +50 · starts a search (doneAfter504) +300 · is offline +2000',
    'takes another window +50 · adds a company and a file +50 · loads the page again +15000 · takes another window +15000 · adds a company and a file +2000 · takes another window +50 · signs out or in +50',
    'signs out or in +2000 · takes another window +2000 · takes another window +300 · signs out or in +2000 · another user takes the device +300',
    'asks +50 · signs out or in +15000 · signs out or in +15000 · adds a company and a file +2000 · asks (offline) +2000 · retries +2000 · asks +300',
  ],
});
