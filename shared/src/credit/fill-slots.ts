import { lazyPart } from '@/platform/lazy-part';
import { CreditDetailModal, CreditModal } from '@/shell/slots';

CreditModal.fill(lazyPart(async () => (await import('./centre/MembershipCentre')).MembershipCentre));
CreditDetailModal.fill(lazyPart(async () => (await import('./ledger/CreditDetailModal')).CreditDetailModal));
