import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import type { ComposerQuote } from '@/conversation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { PHASE_KEY } from './unfinished';

/** `awaiting_step4`: the demonstration is being answered; `step4_5`: its answer is explained. */
export type ChatOnboardingPhase = 'idle' | 'awaiting_step4' | 'step4_5';

/** The list of prospects in the demonstration's answer. */
export interface OnboardingReplayCard {
  chatId: number;
  chatCardId: number;
  chatCardName: string;
}

/** What is known of the tour outside its own parts, one record a window. */
interface ChatOnboardingRuntime {
  phase: ChatOnboardingPhase;
  quoteApplied: boolean;
  replayCard: OnboardingReplayCard | null;
  step5Quote: ComposerQuote | null;
  composerHeight: number;
  composerHeightListeners: Set<(height: number) => void>;
}

const RUNTIME_KEY = '__sableWrenChatOnboardingWalkitRuntime';
/** They outlive a reload of the page, not the window. */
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

const stored = (key: keyof typeof KEYS): string | null => readItemSync('sessionStorage', KEYS[key]);
const store = (key: keyof typeof KEYS, text: string | null): void =>
  writeItemSync('sessionStorage', KEYS[key], text);
function parsed<Value>(key: keyof typeof KEYS): Partial<Value> | null {
  try {
    return JSON.parse(stored(key) ?? 'null') as Partial<Value> | null;
  } catch {
    return null;
  }
}

export function markChatOnboardingPhase(phase: ChatOnboardingPhase): void {
  getRuntime().phase = phase;
  store('phase', phase === 'idle' ? null : phase);
  emitCrossPlatformEvent('chat:onboardingPhaseChanged', { phase });
}
export function getChatOnboardingPhase(): ChatOnboardingPhase {
  const runtime = getRuntime();
  const kept = stored('phase');
  if (runtime.phase === 'idle' && (kept === 'awaiting_step4' || kept === 'step4_5')) runtime.phase = kept;
  return runtime.phase;
}

export function saveOnboardingReplayCard(card: OnboardingReplayCard): void {
  getRuntime().replayCard = card;
  store('replayCard', JSON.stringify(card));
}
export function loadOnboardingReplayCard(): OnboardingReplayCard | null {
  const runtime = getRuntime();
  if (runtime.replayCard) return runtime.replayCard;
  const card = parsed<OnboardingReplayCard>('replayCard');
  return card?.chatCardId && card.chatId ? (runtime.replayCard = card as OnboardingReplayCard) : null;
}

export function saveOnboardingStep5Quote(quote: ComposerQuote): void {
  getRuntime().step5Quote = quote;
  store('step5Quote', JSON.stringify(quote));
}
export function loadOnboardingStep5Quote(): ComposerQuote | null {
  const runtime = getRuntime();
  if (runtime.step5Quote?.id && runtime.step5Quote.display_name) return runtime.step5Quote;
  const quote = parsed<ComposerQuote>('step5Quote');
  return quote?.type === 'company_basic' && quote.id ? (runtime.step5Quote = quote as ComposerQuote) : null;
}

/** The company stands in the composer already. */
export function markOnboardingQuoteApplied(): void {
  getRuntime().quoteApplied = true;
  store('quoteApplied', '1');
}
/** True once after each mark. */
export function consumeOnboardingQuoteApplied(): boolean {
  const isApplied = getRuntime().quoteApplied || Boolean(stored('quoteApplied'));
  getRuntime().quoteApplied = false;
  store('quoteApplied', null);
  return isApplied;
}

/** Leaves nothing behind from which a later page would go on. */
export function markChatOnboardingWalkitDone(): void {
  Object.assign(getRuntime(), { quoteApplied: false, replayCard: null, step5Quote: null });
  for (const key of ['quoteApplied', 'replayCard', 'step5Quote'] as const) store(key, null);
  markChatOnboardingPhase('idle');
}
