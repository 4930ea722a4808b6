import type { NoPayload } from '@/platform/event-map';
import type { ComposerQuote } from './types';

/** Events that open or name a result. The panel beside the chat handles all of them (`use-panel-events.ts`). */
export interface ResultEvents {
  /** `byAnswer`: triggered by an answer, not by the user. */
  'chat:reportPreviewOpen': {
    chatId: number;
    mid?: string;
    reportKey?: string;
    reportName?: string;
    byAnswer?: boolean;
  };
  /** An answer has created or changed a list of prospects. */
  'chat:chatCardMetadataSync': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:chatCardSidebarOpen': {
    chatId: number;
    chatCardId: number;
    chatCardName: string;
    byAnswer?: boolean;
  };
  /** `analysis`: opens the analysis, not the whole profile. */
  'chat:companyBasicDetailOpen': { chatId: number; companyId: number; title: string; analysis?: boolean };
  /** `action`: set if triggered by an answer. */
  'chat:tendataSidebarOpen': { chatId: number; messageId: string; title: string; action?: unknown };
}
/** Their names. The panel loads after the first screen; until then its events wait. */
export const RESULT_EVENTS = Object.keys({
  'chat:reportPreviewOpen': 1,
  'chat:chatCardMetadataSync': 1,
  'chat:chatCardSidebarOpen': 1,
  'chat:companyBasicDetailOpen': 1,
  'chat:tendataSidebarOpen': 1,
} satisfies Record<keyof ResultEvents, 1>) as (keyof ResultEvents)[];

declare module '@/platform/event-map' {
  interface CrossPlatformEvents extends ResultEvents {
    'chat:streamDone': { chatId: number };
    'chat:agentSettingsOpen': { chatId: number };
    'chat:composerAddQuotes': { quotes: ComposerQuote[] };
    /** The user is signing out. Sent before the composer is emptied, so that its draft can be stored. */
    'chat:composerEnding': NoPayload;
    /** Replaces the composer's text; `revealComposer` scrolls to the composer. */
    setPrebuildPrompt: { prompt: string; revealComposer?: boolean };
    /** Sends a message in the open chat. */
    sendPrebuildPrompt: { prompt: string };
    // The tour of a new user's first chat.
    'chat:onboardingPhaseChanged': { phase: string };
    'chat:onboardingReplayComplete': { chatId: number };
    'chat:onboardingStep4TargetReady': { chatId: number; chatCardId: number; chatCardName: string };
    'chat:onboardingTriggerFirstQuote': NoPayload;
    'chat:onboardingScrollToBottom': NoPayload;
  }
}

export const CHAT_COMPOSER_ADD_QUOTES_EVENT = 'chat:composerAddQuotes';
