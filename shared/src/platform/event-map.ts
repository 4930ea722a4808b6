/**
 * Every event that travels over the cross-platform bus, with what it carries. Each domain adds its own in its `events.ts`
 * (`declare module '@/platform/event-map'`); here stand those that belong to no folder.
 */
export interface CrossPlatformEvents {
  'chat:onboardingPhaseChanged': { phase: string };
  'chat:onboardingReplayComplete': { chatId: number };
  'chat:onboardingStep4TargetReady': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:onboardingTriggerFirstQuote': NoPayload;
  'chat:onboardingScrollToBottom': NoPayload;
}

export type NoPayload = Record<string, never> | undefined;
