import type { NoPayload } from '@/platform/event-map';
import type { ComposerQuote } from './types';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'chat:streamDone': { chatId: number };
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
    'chat:agentSettingsOpen': { chatId: number };
    'chat:composerAddQuotes': { quotes: ComposerQuote[] };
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
