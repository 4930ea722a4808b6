import { lazyPart } from '@/platform/lazy-part';
import { OrgInvitationModal } from '@/shell/slots';

OrgInvitationModal.fill(lazyPart(async () => (await import('./OrgInvitationDialog')).OrgInvitationDialog));
