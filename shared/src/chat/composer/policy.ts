import { readUtc } from '@/platform/time';

export type PolicyKind = 'contacts' | 'background_check';
/** A kind of charge that the user has approved or rejected in a chat for the rest of the day. */
export interface Policy {
  kind: PolicyKind;
  choice: 'approve' | 'reject';
}
/** When the policies of a chat expire. */
export type PolicyTimes = Partial<Record<`${PolicyKind}_auto_${Policy['choice']}_before`, string | null>>;

export const isPolicyActive = (chat: PolicyTimes, { kind, choice }: Policy, now = Date.now()): boolean =>
  (readUtc(chat[`${kind}_auto_${choice}_before`])?.getTime() ?? 0) > now;
