import { render } from '@testing-library/react';
import { vi } from 'vitest';
import { ACCOUNTS } from '../../../service/account/seed';
import { agents } from '../../../service/agents/seed';
import { checkTasks } from '../../../service/background-check/seed';
import { requestAs } from '../../../service/ask';
import { answerPace, runningTurn } from '../../../service/chat/answer/turns';
import { messagesOf } from '../../../service/chat/message-store';
import { chats } from '../../../service/chat/seed';
import { HOUR, MINUTE, realClock } from '../../../service/core/clock';
import { files } from '../../../service/files/seed';
import { testService } from '../../../service/testing';
import { buildAgentRunMessage } from '@/agents/model/greeting';
import '@/chat/composer/persist-attachments';
import { answerInterrupt } from '@/chat/interrupt-card/answer-interrupt';
import { forgetSends } from '@/chat/composer/recent-sends';
import { emptyChats } from '@/navigation/create-chat';
import '@/navigation/persist-chat-drafts';
import { laterPart } from '@/platform/later-part';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import { separateWindows } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import './notices/completion-notice';
import './stream/connection-module';
import type { ChatMessage } from './types';
import { findComposerInterrupt } from './interrupts';
import { isUnsent } from './messages/unsent-messages';
import { loadConnectionModule } from './stream/chat-streams';
import { SimulatedClient } from './testing/simulated-client';

/** Short and long answers, and one that asks before it spends points. */
const QUESTIONS = ['付款', '对 Nordwind Leuchten GmbH 做背调', '写一篇很长的指南'];
const AGENT = 7;
const RUN = buildAgentRunMessage();
const clock = realClock();
const service = testService({
  as: 'complete',
  clock,
  // Without old chats, which are large.
  seed(world) {
    world.set(checkTasks, []);
    world.set(chats, []);
    world.set(files, []);
    for (const agent of world.get(agents)) agent.schedule_chat_id = null;
    world.get(answerPace).pace = 0.2;
  },
});
/** The client loads the rest of its code after a first screen. */
const Later = laterPart(async () => () => null);
let isStarted = false;

let client: SimulatedClient;
const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => asked,
  look: () => {
    const { drafts, conversations, chatInput } = client.account.stores.navigation.getState();
    return JSON.stringify([drafts, conversations, chatInput, client.session.messages.chats()]);
  },
});
let clients: SimulatedClient[];
let requests: ReturnType<typeof failRequests>;
let stopWindows: () => void;
let stopAnnouncing: () => void;
let restoreFetch: () => void;
let asked: string[];
/** How many searches the user has seen starting, and how many he has asked for. */
let runs: { seen: number; wanted: number };
let isLoadedAgain: boolean;

const isPaid = (method: string, url: string) =>
  method === 'POST' && /\/chats(\/\d+\/messages\?check=false.*)?$/.test(url);
const storedChats = () =>
  service.world.get(chats).filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
const storedQuestions = () =>
  storedChats().flatMap(({ id }) =>
    messagesOf(service.world, id)
      .filter(({ type }) => type === 'USER')
      .map(({ message }) => message),
  );

/** What two copies of a chat must have in common. */
const textsOf = (list: readonly ChatMessage[]) =>
  JSON.stringify(
    list.map(({ id: number, type, message, interrupts }) => [
      number,
      type,
      message.slice(0, 20),
      message.length,
      interrupts?.map((asks) => !!asks?.resume_value) ?? [],
    ]),
  );

const REQUESTS = 'sw.requests.unanswered';
/** Browsers tell the other windows what one has stored. Here, drafts reach them by themselves. */
function tellWindows(change: () => void): void {
  const oldValue = localStorage.getItem(REQUESTS);
  change();
  const event = { key: REQUESTS, oldValue, newValue: localStorage.getItem(REQUESTS) };
  for (const open of clients) open.run(() => window.dispatchEvent(new StorageEvent('storage', event)));
}
function announceRequests(): () => void {
  const { setItem, removeItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, text) {
    if (key === REQUESTS) tellWindows(() => setItem.call(this, key, text));
    else setItem.call(this, key, text);
  };
  Storage.prototype.removeItem = function (key) {
    if (key === REQUESTS) tellWindows(() => removeItem.call(this, key));
    else removeItem.call(this, key);
  };
  return () => void Object.assign(Storage.prototype, { setItem, removeItem });
}
function openClient(): void {
  forgetSends();
  client = new SimulatedClient();
  clients.push(client);
}
function closeClient(closed: SimulatedClient): void {
  closed.close();
  clients = clients.filter((other) => other !== closed);
}
const isSignedIn = () => client.auth.getState().isAuthenticated;
async function signIn(): Promise<void> {
  service.signIn('complete');
  await client.run(() => client.auth.getState().checkAuthStatus());
}

/** The most searches that any chat in any window shows as started. */
const countVisibleRuns = (): number =>
  Math.max(
    0,
    ...clients
      .flatMap(({ session }) => session.messages.chats())
      .map(([, list]) => list.filter((message) => message.message === RUN && !isUnsent(message)).length),
  );

/** Windows merge their drafts, so another message may contain this one, or be part of it. A user would not send both. */
const isPartlySent = ({ message }: ChatMessage, other: ChatMessage) =>
  other.type === 'USER' &&
  !other.failed &&
  other.message !== message &&
  (other.message.includes(message) || message.includes(other.message));

const actions = {
  /** Types a question unless one is in the text box, and sends it if possible. */
  asks(choose: () => void): Action {
    const { composer } = client.account;
    const canSend = !client.isBusy && !composer.getState().isCreating;
    return (
      isSignedIn() &&
      (canSend || !composer.text()) &&
      (() =>
        client.run(() => {
          if (!composer.text()) {
            const text = `${QUESTIONS[asked.length % QUESTIONS.length]}，第${asked.length + 1}次`;
            asked.push(text);
            composer.setText(text);
          }
          if (!canSend) return;
          choose();
          void composer.sendComposerMessage(composer.text().trim());
        }))
    );
  },
  retries(choose: () => void): Action {
    const { messages } = client;
    const failed = messages.find((one) => one.failed && !messages.some((other) => isPartlySent(one, other)));
    return (
      failed &&
      (() => {
        choose();
        void client.run(() => client.chat.getState().resendMessage(client.chatId, failed.id));
      })
    );
  },
  approves(choose: () => void): Action {
    const { messages, chatId, account, chat } = client;
    const asks = findComposerInterrupt(messages);
    if (!asks || client.isBusy) return false;
    const { messageId, interruptIndex: index, payload } = asks;
    const setMessages = (change: (list: ChatMessage[]) => ChatMessage[]) =>
      chat.getState().setMessages(chatId, change);
    const question = { chat_id: chatId, message_id: Number(messageId), index, payload, setMessages };
    return () => {
      choose();
      void client.run(() =>
        answerInterrupt(account.stores, question, { type: 'selection', option: payload.options?.[0] }),
      );
    };
  },
  stops(): Action {
    const { chatId, chat } = client;
    return (
      client.isBusy && chatId > 0 && (() => void client.run(() => chat.getState().stopChatGeneration(chatId)))
    );
  },
  'starts a search'(choose: () => void): Action {
    return (
      isSignedIn() &&
      (() => {
        choose();
        runs.wanted = Math.max(runs.wanted, runs.seen + 1);
        const onAccepted = () => void (runs.seen = runs.wanted);
        void client.run(() => client.account.runs.runAgentHeadless(AGENT, { onAccepted }));
      })
    );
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
      const { chatId } = client;
      closeClient(client);
      isLoadedAgain = true;
      emptyChats.clear();
      await vi.advanceTimersByTimeAsync(300);
      openClient();
      await vi.advanceTimersByTimeAsync(300);
      if (chatId > 0) client.openChat(chatId);
    };
  },
  'takes another window'(): Action {
    return () => {
      if (clients.length < 2) openClient();
      else client = clients.find((other) => other !== client) ?? client;
      forgetSends();
      client.run(() => window.dispatchEvent(new Event('focus')));
    };
  },
  'signs out or in'(): Action {
    return async () => {
      if (!isSignedIn()) return signIn();
      for (const other of clients) if (other !== client) closeClient(other);
      window.dispatchEvent(new Event('UzoLogout'));
      await client.run(() => client.auth.getState().clearAuthData());
    };
  },
  'another user takes the device'(): Action {
    return (
      isSignedIn() &&
      (async () => {
        for (const other of clients) if (other !== client) closeClient(other);
        window.dispatchEvent(new Event('UzoLogout'));
        await client.run(() => visitor.uses(client.auth));
      })
    );
  },
  'loses the connection'(): Action {
    return () => {
      for (const open of clients) open.loseConnections(new TypeError('network error'));
    };
  },
  'is offline'(): Action {
    return () => {
      const offline = clients;
      for (const open of offline) {
        open.isOffline = true;
        open.loseConnections(new TypeError('network error'));
      }
      setTimeout(() => {
        for (const open of offline) {
          open.isOffline = false;
          open.run(() => window.dispatchEvent(new Event('online')));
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
      for (const open of clients) open.run(() => window.dispatchEvent(new Event('focus')));
    };
  },
  /** The device's clock jumps ahead by an hour, or back again; the service's time stays correct. */
  'sets the clock'(): Action {
    return () => {
      const change = clock.ahead || HOUR;
      vi.setSystemTime(Date.now() + change);
      clock.advance(-change);
    };
  },
  'asks on a phone'(): Action {
    const chat = storedChats().at(-1);
    return (
      chat &&
      !runningTurn(service.world, chat.id) &&
      (async () => {
        const ask = requestAs(service, 'complete');
        await ask('POST', `/chats/${chat.id}/messages?check=false`, { message: '写一篇很长的指南' });
      })
    );
  },
};

simulate('each question is stored once or still there, and the screen equals the service', {
  weights: {
    asks: 5,
    retries: 3,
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
    'sets the clock': 1,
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
    runs = { seen: 0, wanted: 0 };
    isLoadedAgain = false;
    clients = [];
    const { fetch } = globalThis;
    // The service may ignore the token by which it could recognize a repeated message.
    globalThis.fetch = (input, init) =>
      fetch(typeof input === 'string' ? input.replace(/&client_token=[^&]*/, '') : input, init);
    requests = failRequests(isPaid);
    restoreFetch = () => void (globalThis.fetch = fetch);
    stopWindows = separateWindows();
    stopAnnouncing = announceRequests();
    startRouter('/bgcheck');
    if (!isStarted) render(<Later />);
    await loadConnectionModule();
    isStarted = true;
    openClient();
    await pass(1000);
  },
  find(name, failure) {
    runs.seen = Math.max(runs.seen, countVisibleRuns());
    return actions[name](() => requests.failNext(failure));
  },
  async problems() {
    if (!isSignedIn()) {
      await signIn();
      await pass(5000);
    }
    // The device also keeps what a closed window could not send: the next one that opens shows it.
    const used = client;
    openClient();
    client = used;
    await pass(1000);
    const problems = [...visitor.problems];
    const shown: string[] = clients.flatMap(({ account }) =>
      Object.values(account.stores.navigation.getState().drafts),
    );
    for (const { id } of storedChats()) {
      // What one window could not send may be shown only there.
      for (const open of clients) open.openChat(id);
      await pass(5000);
      // An approval that arrives after its page was closed may be answered between two polls. It shows when the user returns.
      if (isLoadedAgain) {
        client.run(() => window.dispatchEvent(new Event('focus')));
        await pass(1000);
      }
      // After signing in or opening the chat, what can still arrive is shown as being sent for a while.
      if (client.messages.some(({ waiting }) => waiting)) await pass(40_000);
      const { messages } = client;
      const onScreen = textsOf(messages.filter(({ failed }) => !failed));
      const stored = textsOf(messagesOf(service.world, id));
      if (onScreen !== stored) problems.push(`the screen differs: ${onScreen} instead of ${stored}`);
      if (
        client.isBusy ||
        messages.some(({ thinking, isGenerating, waiting }) => thinking || isGenerating || waiting)
      )
        problems.push(`an answer never ends: ${JSON.stringify(messages)}`);
    }
    for (const { session } of clients)
      for (const [, list] of session.messages.chats())
        shown.push(...list.filter(isUnsent).map(({ message }) => message));
    const stored = storedQuestions();
    for (const text of asked) {
      const times = stored.filter((message) => message.includes(text)).length;
      if (times > 1) problems.push(`a question is answered again: ${text} ${times} times`);
      if (!times && !shown.some((other) => other.includes(text)))
        problems.push(`a question is lost: ${text}`);
    }
    const started = stored.filter((message) => message === RUN).length;
    if (started > runs.wanted) problems.push(`a search is paid again: ${started} instead of ${runs.wanted}`);
    return problems;
  },
  finds: [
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
  ],
  reached: () => ({
    checks: storedChats()
      .flatMap(({ id }) => messagesOf(service.world, id))
      .filter(({ interrupts }) => interrupts?.some((asks) => asks?.resume_value)).length,
    questions: storedQuestions().length,
    searches: storedQuestions().filter((message) => message === RUN).length,
  }),
  stop() {
    for (const open of clients) open.close();
    requests.stop();
    stopWindows();
    stopAnnouncing();
    restoreFetch();
  },
});
