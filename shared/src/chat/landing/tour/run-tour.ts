import { pause } from '@/platform/pause';
import { createStore, type StoreApi } from 'zustand/vanilla';
import { trackEvent } from '@/core/tracking';
import { draftKey } from '@/navigation/drafts';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvents } from '@/platform/events';
import { CHAT_COMPOSER_ADD_QUOTES_EVENT } from '@/conversation/events';
import type { TourStep } from '@/conversation/tour';
import { isBusyState } from '@/conversation/stream-state';
import type { ComposerStore } from '../../composer/composer-store';
import { EventTrackingKeys } from '../event-tracking-keys';
import { sendDemoQuestion } from './demo-question';
import { markOnboardingFirstAccessed } from './first-access';
import { tourReducer, phaseOf, IDLE, type Effect, type Stage, type TourEvent, type TourState } from './flow';
import { waitForComposerHeightStable } from './composer-height';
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
const PANEL_ANIMATION_MS = 350;
const SCROLL_ANIMATION_MS = 750;
/** The recorded answer takes about ten seconds; after a minute the tour is cancelled. */
const ANSWER_TIMEOUT_MS = 60_000;
const LIST_TIMEOUT_MS = 15_000;

const TRACKED: ReadonlyMap<Stage, string> = new Map([
  ['box', EventTrackingKeys.CHAT_ONBOARDING_STEP1_START],
  ['quote', EventTrackingKeys.CHAT_ONBOARDING_STEP5_START],
]);

interface Tour extends StoreApi<TourState & { shownStep: TourStep | null }> {
  dispatch(event: TourEvent): void;
  /** Starts listening to events. Returns a function that ends the tour. */
  start(): () => void;
}

const waitForNextPaint = () =>
  new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));

/** Runs the effects that `flow.ts` returns, in one user's composer and stores. */
export function createTour(composer: ComposerStore): Tour {
  const { navigation, chat, auth } = composer;
  const store = createStore<TourState & { shownStep: TourStep | null }>(() => ({ ...IDLE, shownStep: null }));
  const tracked = new Set<string>();
  const getOpenChatKey = () => draftKey(navigation.getState().selectedConversation);
  const searchTemplate = () => navigation.getState().getPreBuildPrompt(SEARCH_LABEL);

  /** Cancels the tour if it is still at the same stage after this time. */
  const cancelAfter = (milliseconds: number) => {
    const { stage } = store.getState();
    setTimeout(() => {
      if (store.getState().stage === stage) dispatch({ type: 'lost' });
    }, milliseconds);
  };

  /**
   * Types a text into the box, one character at a time. Returns false if the tour has ended meanwhile, after
   * clearing the text.
   */
  async function typeText(prefix: string, text: string): Promise<boolean> {
    const { stage } = store.getState();
    const startChat = navigation.getState().selectedConversation;
    const isCurrent = () => store.getState().stage === stage;
    for (let length = 0; length <= text.length && isCurrent(); length++) {
      composer.setText(prefix + text.slice(0, length));
      await pause(TYPEWRITER_INTERVAL_MS);
    }
    if (!isCurrent()) navigation.getState().setChatInput('', startChat);
    return isCurrent();
  }

  const isTyping = () => store.getState().stage === 'typing';

  /** The action that starts each stage. A step is highlighted once its action has ended. */
  const onEnter: Record<Stage, () => unknown> = {
    box: waitForNextPaint,
    findCustomers: () => composer.setText(''),
    async send() {
      const { composerHeight } = getRuntime();
      composer.setText(searchTemplate());
      await waitForNextPaint();
      await waitForComposerHeightStable({ timeoutMs: 600, settleMs: 140, expectChangeFrom: composerHeight });
    },
    async typing() {
      const startChat = navigation.getState().selectedConversation;
      if (!(await typeText(searchTemplate(), TYPEWRITER_SUFFIX))) return;
      const isSent = await sendDemoQuestion(composer, {
        text: searchTemplate() + TYPEWRITER_SUFFIX,
        isTourRunning: isTyping,
        onSent: (chatId) => dispatch({ type: 'sent', chat: String(chatId) }),
        onRefused: () => dispatch({ type: 'lost' }),
      });
      if (isSent) return;
      // A text that could not be sent stays, but not in a chat that the user has left.
      if (!isTyping()) navigation.getState().setChatInput('', startChat);
      dispatch({ type: 'lost' });
    },
    watching: () => cancelAfter(store.getState().isAnswered ? LIST_TIMEOUT_MS : ANSWER_TIMEOUT_MS),
    async list() {
      emitCrossPlatformEvent('chat:onboardingScrollToBottom');
      await waitForNextPaint();
      await pause(SCROLL_ANIMATION_MS);
    },
    quote: () => pause(PANEL_ANIMATION_MS),
    async asking() {
      // Keeps a question that the user has started to type.
      if (composer.text().trim() || (await typeText('', CHAT_WALKIT_DUE_DILIGENCE_PROMPT)))
        dispatch({ type: 'written' });
    },
    askAboutQuote: () => waitForComposerHeightStable({ timeoutMs: 500, settleMs: 140 }),
  };

  const effects: Record<Effect, () => void> = {
    markSeen() {
      const { userId, accessToken = '' } = auth.getState().authData ?? {};
      if (!userId) return;
      // Before the service responds: the tour would start again for a user who has skipped it meanwhile.
      const { userInfo, setUserInfo } = navigation.getState();
      if (userInfo?.user_id === userId) setUserInfo({ ...userInfo, first_accessed: true });
      void markOnboardingFirstAccessed(userId, accessToken);
    },
    openList() {
      const card = loadOnboardingReplayCard();
      if (card) emitCrossPlatformEvent('chat:chatCardSidebarOpen', card);
    },
    quoteCompany() {
      // Unless the user has pressed the explained button, presses it.
      if (!consumeOnboardingQuoteApplied()) emitCrossPlatformEvent('chat:onboardingTriggerFirstQuote');
      const quote = loadOnboardingStep5Quote();
      if (quote) emitCrossPlatformEvent(CHAT_COMPOSER_ADD_QUOTES_EVENT, { quotes: [quote] });
    },
    end: markChatOnboardingWalkitDone,
  };

  function dispatch(event: TourEvent): void {
    const previous = store.getState();
    const transition = tourReducer(previous, event);
    const { stage } = transition.state;
    const hasMoved = stage !== previous.stage;
    store.setState({ ...transition.state, ...(hasMoved && { shownStep: null }) });
    const phase = phaseOf(transition.state);
    if (hasMoved && stage && phase !== phaseOf(previous)) markChatOnboardingPhase(phase);
    for (const effect of transition.effects) effects[effect]();
    if (hasMoved && stage) void enterStage(stage);
  }

  async function enterStage(stage: Stage): Promise<void> {
    const event = TRACKED.get(stage);
    if (event && !tracked.has(event)) trackEvent(event);
    if (event) tracked.add(event);
    await onEnter[stage]();
    const isStep = stage !== 'typing' && stage !== 'watching' && stage !== 'asking';
    if (isStep && store.getState().stage === stage) store.setState({ shownStep: stage });
  }

  /** Continues after a reload if the tour's chat is open; otherwise ends the tour. */
  function resume(): void {
    if (getChatOnboardingPhase() === 'idle') return;
    const card = loadOnboardingReplayCard();
    if (card && String(card.chatId) === getOpenChatKey())
      dispatch({ type: 'resume', chat: getOpenChatKey() });
    else markChatOnboardingWalkitDone();
  }
  const isAnswering = (chatId: number): boolean => {
    const { getSSEStreamState, getMessagesFromMemory } = chat.getState();
    return (
      isBusyState(getSSEStreamState(chatId)) || getMessagesFromMemory(chatId).at(-1)?.isGenerating === true
    );
  };

  function start(): () => void {
    resume();
    let shownChat = getOpenChatKey();
    const unsubscribeFromChat = navigation.subscribe(() => {
      const currentChat = getOpenChatKey();
      if (currentChat === shownChat) return;
      shownChat = currentChat;
      dispatch({ type: 'chatOpened', chat: currentChat });
    });
    const unsubscribeFromEvents = subscribeCrossPlatformEvents({
      'chat:onboardingStep4TargetReady'(card) {
        const { stage, chat: tourChat, isAnswered } = store.getState();
        if (stage !== 'watching' || String(card.chatId) !== tourChat) return;
        saveOnboardingReplayCard(card);
        // After a reload no event reports the end of an answer that is still running.
        if (isAnswered && isAnswering(card.chatId)) dispatch({ type: 'lost' });
        else dispatch({ type: 'listSeen', chat: tourChat });
      },
      'chat:onboardingReplayComplete': ({ chatId }) => dispatch({ type: 'answered', chat: String(chatId) }),
    });
    return () => {
      unsubscribeFromChat();
      unsubscribeFromEvents();
      dispatch({ type: 'lost' });
    };
  }
  return Object.assign(store, { dispatch, start });
}
