import { useReading, type Reading } from '@/core/reading';
import { useCrossPlatformEvent } from '@/platform/events';
import { getMemberEntitlementTimeline, type MemberEntitlementTimeline } from './api';

/** The current membership and those that follow. Refreshes after a purchase. */
export function useTimeline(): Reading<MemberEntitlementTimeline> {
  const reading = useReading(['credit', 'timeline'], getMemberEntitlementTimeline);
  const { retry } = reading;
  useCrossPlatformEvent('credit_done', () => void retry());
  return reading;
}
