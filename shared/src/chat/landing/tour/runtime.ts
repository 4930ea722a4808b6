import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import type { ComposerQuote } from '@/conversation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { PHASE_KEY } from './unfinished';

/** `awaiting_step4`: waiting for the answer to the demo question; `step4_5`: explaining the answer. */
export type ChatOnboardingPhase = 'idle' | 'awaiting_step4' | 'step4_5';

/** The prospect list in the answer to the demo question. */
interface OnboardingReplayCard {
  chatId: number;
  chatCardId: number;
  chatCardName: string;
}

/** What the tour remembers between its steps; one record per window. */
interface ChatOnboardingRuntime {
  phase: ChatOnboardingPhase;
  quoteApplied: boolean;
  replayCard: OnboardingReplayCard | null;
  step5Quote: ComposerQuote | null;
  composerHeight: number;
  composerHeightListeners: Set<(height: number) => void>;
}

const RUNTIME_KEY = '__sableWrenChatOnboardingWalkitRuntime';
/** In session storage: survives a reload, but not closing the window. */
const KEYS = {
  phase: PHASE_KEY,
  quoteApplied: 'sablewren_web_chat_onboarding_quote_applied',
  replayCard: 'sablewren_web_chat_onboarding_replay_card',
  step5Quote: 'sablewren_web_chat_onboarding_step5_quote',
} as const;

export function getRuntime(): ChatOnboardingRuntime {
  const page = globalThis as { [RUNTIME_KEY]?: ChatOnboardingRuntime };
  return (page[RUNTIME_KEY] ??= {
    phase: 'idle',
    quoteApplied: false,
    replayCard: null,
    step5Quote: null,
    composerHeight: 0,
    composerHeightListeners: new Set(),
  });
}

const readItem = (key: keyof typeof KEYS): string | null => readItemSync('sessionStorage', KEYS[key]);
const writeItem = (key: keyof typeof KEYS, text: string | null): void =>
  writeItemSync('sessionStorage', KEYS[key], text);
function readJson<Value>(key: keyof typeof KEYS): Partial<Value> | null {
  try {
    return JSON.parse(readItem(key) ?? 'null') as Partial<Value> | null;
  } catch {
    return null;
  }
}

export function markChatOnboardingPhase(phase: ChatOnboardingPhase): void {
  getRuntime().phase = phase;
  writeItem('phase', phase === 'idle' ? null : phase);
  emitCrossPlatformEvent('chat:onboardingPhaseChanged', { phase });
}
export function getChatOnboardingPhase(): ChatOnboardingPhase {
  const runtime = getRuntime();
  const storedPhase = readItem('phase');
  if (runtime.phase === 'idle' && (storedPhase === 'awaiting_step4' || storedPhase === 'step4_5'))
    runtime.phase = storedPhase;
  return runtime.phase;
}

export function saveOnboardingReplayCard(card: OnboardingReplayCard): void {
  getRuntime().replayCard = card;
  writeItem('replayCard', JSON.stringify(card));
}
export function loadOnboardingReplayCard(): OnboardingReplayCard | null {
  const runtime = getRuntime();
  if (runtime.replayCard) return runtime.replayCard;
  const card = readJson<OnboardingReplayCard>('replayCard');
  return card?.chatCardId && card.chatId ? (runtime.replayCard = card as OnboardingReplayCard) : null;
}

export function saveOnboardingStep5Quote(quote: ComposerQuote): void {
  getRuntime().step5Quote = quote;
  writeItem('step5Quote', JSON.stringify(quote));
}
export function loadOnboardingStep5Quote(): ComposerQuote | null {
  const runtime = getRuntime();
  if (runtime.step5Quote?.id && runtime.step5Quote.display_name) return runtime.step5Quote;
  const quote = readJson<ComposerQuote>('step5Quote');
  return quote?.type === 'company_basic' && quote.id ? (runtime.step5Quote = quote as ComposerQuote) : null;
}

/** The company is already quoted in the composer. */
export function markOnboardingQuoteApplied(): void {
  getRuntime().quoteApplied = true;
  writeItem('quoteApplied', '1');
}
/** Returns true once after each mark. */
export function consumeOnboardingQuoteApplied(): boolean {
  const isApplied = getRuntime().quoteApplied || Boolean(readItem('quoteApplied'));
  getRuntime().quoteApplied = false;
  writeItem('quoteApplied', null);
  return isApplied;
}

/** Clears the stored state, so that the tour does not continue after a reload. */
export function markChatOnboardingWalkitDone(): void {
  Object.assign(getRuntime(), { quoteApplied: false, replayCard: null, step5Quote: null });
  for (const key of ['quoteApplied', 'replayCard', 'step5Quote'] as const) writeItem(key, null);
  markChatOnboardingPhase('idle');
}
