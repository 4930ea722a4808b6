import { lazyPart } from '@/platform/lazy-part';
import { CreditDetailModal } from '@/shell/slots';

CreditDetailModal.fill(lazyPart(async () => (await import('./ledger/CreditDetailModal')).CreditDetailModal));
