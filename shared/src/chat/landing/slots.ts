import { defineSlot } from '@/platform/slots';
import type { WindowFlags } from '../window/model/flags';

interface MembershipBubbleProps {
  /** Opens the membership centre. */
  onPressCta(): void;
  /** The user has closed it, or there is nothing to offer: its place goes. */
  onDismiss(): void;
  /** Where its pointer stands, from its left edge. */
  pointerLeft: number;
}
/** A discount that the greeting's cat tells of. */
export const MembershipBubble = defineSlot<MembershipBubbleProps>('membership bubble');

/** On phones the promotions stand in a row between prompts and examples. */
export const PromoStrip = defineSlot<{ promotions: WindowFlags['promotions'] }>('promotions on a phone');
