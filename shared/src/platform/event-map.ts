/**
 * All events of the cross-platform bus with their payloads. Domains declare them in their `events.ts`
 * (`declare module '@/platform/event-map'`).
 */
export interface CrossPlatformEvents {}

export type NoPayload = Record<string, never> | undefined;
