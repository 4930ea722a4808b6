import { laterPart } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { MembershipBubble } from '@/chat/landing/slots';
import { CreditDetailModal, CreditModal, InvitationModal } from '@/shell/slots';

CreditModal.fill(lazyPart(async () => (await import('./centre/CreditModal')).CreditModal));
CreditDetailModal.fill(lazyPart(async () => (await import('./ledger/CreditDetailModal')).CreditDetailModal));
InvitationModal.fill(lazyPart(async () => (await import('./invitation/InvitationModal')).InvitationModal));
MembershipBubble.fill(
  laterPart(async () => (await import('./promo/MembershipPromoBubble')).MembershipPromoBubble),
);
