import { pause } from '@/platform/pause';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { trackEvent } from '@/core/tracking';
import { draftKey } from '@/navigation/drafts';
import { emitCrossPlatformEvent, followCrossPlatformEvents } from '@/platform/events';
import { CHAT_COMPOSER_ADD_QUOTES_EVENT } from '@/conversation/events';
import type { TourStep } from '@/conversation/tour';
import { isBusyState } from '@/conversation/stream-state';
import { composerOf, type ComposerStores } from '../../composer/composer-store';
import { EventTrackingKeys } from '../event-tracking-keys';
import { demonstrate } from './demonstration';
import { markOnboardingFirstAccessed } from './first-access';
import { next, phaseOf, RESTING, type Effect, type Station, type TourEvent, type TourState } from './flow';
import { waitForComposerHeightStable } from './height';
import {
  consumeOnboardingQuoteApplied,
  getChatOnboardingPhase,
  getRuntime,
  loadOnboardingReplayCard,
  loadOnboardingStep5Quote,
  markChatOnboardingPhase,
  markChatOnboardingWalkitDone,
  saveOnboardingReplayCard,
} from './runtime';
import { CHAT_WALKIT_DUE_DILIGENCE_PROMPT, SEARCH_LABEL, TYPEWRITER_SUFFIX } from './steps';

const TYPEWRITER_INTERVAL_MS = 35;
const PANEL_OPENS_MS = 350;
const SCROLLS_MS = 750;
/** A demonstration takes some ten seconds; after this long nobody remembers the tour. */
const ANSWER_PATIENCE_MS = 60_000;
const LIST_PATIENCE_MS = 15_000;

const TRACKED: ReadonlyMap<Station, string> = new Map([
  ['box', EventTrackingKeys.CHAT_ONBOARDING_STEP1_START],
  ['quote', EventTrackingKeys.CHAT_ONBOARDING_STEP5_START],
]);

export interface Tour extends StoreApi<TourState & { shown: TourStep | null }> {
  tell(event: TourEvent): void;
  /** Follows what happens around the tour; gives the way to end it. */
  open(): () => void;
}

const waitForNextPaint = () =>
  new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));

/** Carries out what `flow.ts` decides, in the stores of one user. */
export function createTour(stores: ComposerStores): Tour {
  const { navigation, chat, auth } = stores;
  const composer = composerOf(stores);
  const store = createStore<TourState & { shown: TourStep | null }>(() => ({ ...RESTING, shown: null }));
  const tracked = new Set<string>();
  const openChat = () => draftKey(navigation.getState().selectedConversation);
  const template = () => navigation.getState().getPreBuildPrompt(SEARCH_LABEL);

  /** Ends with the station at which it began. */
  const patience = (milliseconds: number) => {
    const { at } = store.getState();
    setTimeout(() => {
      if (store.getState().at === at) tell({ type: 'lost' });
    }, milliseconds);
  };

  /** Writes into the box, a character at a time; false when the tour has ended meanwhile: then it takes the text back. */
  async function type(before: string, text: string): Promise<boolean> {
    const { at } = store.getState();
    const place = navigation.getState().selectedConversation;
    const isCurrent = () => store.getState().at === at;
    for (let length = 0; length <= text.length && isCurrent(); length++) {
      composer.setText(before + text.slice(0, length));
      await pause(TYPEWRITER_INTERVAL_MS);
    }
    if (!isCurrent()) navigation.getState().setChatInput('', place);
    return isCurrent();
  }

  const isWanted = () => store.getState().at === 'typing';

  /** What happens on arriving at a station; a step is lit once this is over. */
  const arrive: Record<Station, () => unknown> = {
    box: waitForNextPaint,
    findCustomers: () => composer.setText(''),
    async send() {
      const { composerHeight } = getRuntime();
      composer.setText(template());
      await waitForNextPaint();
      await waitForComposerHeightStable({ timeoutMs: 600, settleMs: 140, expectChangeFrom: composerHeight });
    },
    async typing() {
      const place = navigation.getState().selectedConversation;
      if (!(await type(template(), TYPEWRITER_SUFFIX))) return;
      const isSent = await demonstrate(stores, {
        text: template() + TYPEWRITER_SUFFIX,
        isWanted,
        onSent: (chatId) => tell({ type: 'sent', chat: String(chatId) }),
        onRefused: () => tell({ type: 'lost' }),
      });
      if (isSent) return;
      // What could not be sent stays, but not in a chat that the user has left.
      if (!isWanted()) navigation.getState().setChatInput('', place);
      tell({ type: 'lost' });
    },
    watching: () => patience(store.getState().isAnswered ? LIST_PATIENCE_MS : ANSWER_PATIENCE_MS),
    async list() {
      emitCrossPlatformEvent('chat:onboardingScrollToBottom');
      await waitForNextPaint();
      await pause(SCROLLS_MS);
    },
    quote: () => pause(PANEL_OPENS_MS),
    async asking() {
      // Whoever has begun to write meanwhile asks something better.
      if (composer.text().trim() || (await type('', CHAT_WALKIT_DUE_DILIGENCE_PROMPT)))
        tell({ type: 'written' });
    },
    askAboutQuote: () => waitForComposerHeightStable({ timeoutMs: 500, settleMs: 140 }),
  };

  const effects: Record<Effect, () => void> = {
    markSeen() {
      const { userId, accessToken = '' } = auth.getState().authData ?? {};
      if (!userId) return;
      void markOnboardingFirstAccessed(userId, accessToken).then((marking) => {
        const { userInfo, setUserInfo } = navigation.getState();
        // Nothing else of the answer: the record may have changed while it was on its way.
        if (marking !== 'skipped' && userInfo?.user_id === userId)
          setUserInfo({ ...userInfo, first_accessed: true });
      });
    },
    openList() {
      const card = loadOnboardingReplayCard();
      if (card) emitCrossPlatformEvent('chat:chatCardSidebarOpen', card);
    },
    quoteCompany() {
      if (!consumeOnboardingQuoteApplied()) emitCrossPlatformEvent('chat:onboardingTriggerFirstQuote');
      const quote = loadOnboardingStep5Quote();
      if (quote) emitCrossPlatformEvent(CHAT_COMPOSER_ADD_QUOTES_EVENT, { quotes: [quote] });
    },
    end: markChatOnboardingWalkitDone,
  };

  function tell(event: TourEvent): void {
    const before = store.getState();
    const turn = next(before, event);
    const { at } = turn.state;
    const hasMoved = at !== before.at;
    store.setState({ ...turn.state, ...(hasMoved && { shown: null }) });
    const phase = phaseOf(turn.state);
    if (hasMoved && at && phase !== phaseOf(before)) markChatOnboardingPhase(phase);
    for (const effect of turn.effects) effects[effect]();
    if (hasMoved && at) void light(at);
  }

  async function light(station: Station): Promise<void> {
    const event = TRACKED.get(station);
    if (event && !tracked.has(event)) trackEvent(event);
    if (event) tracked.add(event);
    await arrive[station]();
    const isStep = station !== 'typing' && station !== 'watching' && station !== 'asking';
    if (isStep && store.getState().at === station) store.setState({ shown: station });
  }

  /** Goes on after a reload of the page if its chat is open; nobody wants to be led anywhere else. */
  function resume(): void {
    if (getChatOnboardingPhase() === 'idle') return;
    const card = loadOnboardingReplayCard();
    if (card && String(card.chatId) === openChat()) tell({ type: 'resume', chat: openChat() });
    else markChatOnboardingWalkitDone();
  }
  const isAnswering = (chatId: number): boolean => {
    const { getSSEStreamState, getMessagesFromMemory } = chat.getState();
    return (
      isBusyState(getSSEStreamState(chatId)) || getMessagesFromMemory(chatId).at(-1)?.isGenerating === true
    );
  };

  function open(): () => void {
    resume();
    let shownChat = openChat();
    const unfollowChat = navigation.subscribe(() => {
      const now = openChat();
      if (now === shownChat) return;
      shownChat = now;
      tell({ type: 'chatOpened', chat: now });
    });
    const unfollowEvents = followCrossPlatformEvents({
      'chat:onboardingStep4TargetReady'(card) {
        const { at, chat: own, isAnswered } = store.getState();
        if (at !== 'watching' || String(card.chatId) !== own) return;
        saveOnboardingReplayCard(card);
        // After a reload nobody would tell when the rest of the answer has come.
        if (isAnswered && isAnswering(card.chatId)) tell({ type: 'lost' });
        else tell({ type: 'listSeen', chat: own });
      },
      'chat:onboardingReplayComplete': ({ chatId }) => tell({ type: 'answered', chat: String(chatId) }),
    });
    return () => {
      unfollowChat();
      unfollowEvents();
      tell({ type: 'lost' });
    };
  }
  return Object.assign(store, { tell, open });
}
