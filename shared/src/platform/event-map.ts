/**
 * All events of the cross-platform bus with their payloads. Domains declare theirs in their `events.ts`
 * (`declare module '@/platform/event-map'`); only events without a domain are declared here.
 */
export interface CrossPlatformEvents {
  'chat:onboardingPhaseChanged': { phase: string };
  'chat:onboardingReplayComplete': { chatId: number };
  'chat:onboardingStep4TargetReady': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:onboardingTriggerFirstQuote': NoPayload;
  'chat:onboardingScrollToBottom': NoPayload;
}

export type NoPayload = Record<string, never> | undefined;
