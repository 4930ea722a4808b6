import { defineSlot } from '@/platform/slots';
import type { WindowFlags } from '../window/model/flags';

interface MembershipBubbleProps {
  /** Opens the membership centre. */
  onPressCta(): void;
  /** Called when the user closes the bubble, or when there is no offer; removes its container. */
  onDismiss(): void;
  /** Distance of the pointer from the bubble's left edge, in px. */
  pointerLeft: number;
}
/** Speech bubble with a membership discount, above the cat of the greeting. */
export const MembershipBubble = defineSlot<MembershipBubbleProps>('membership bubble');

/** Promotions on phones, between composer and examples. */
export const PromoStrip = defineSlot<{ promotions: WindowFlags['promotions'] }>('promotions on a phone');
