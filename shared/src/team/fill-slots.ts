import { lazyPart } from '@/platform/lazy-part';
import { OrgInvitationModal, SharingModal } from '@/shell/slots';

OrgInvitationModal.fill(lazyPart(async () => (await import('./OrgInvitationModal')).OrgInvitationModal));
SharingModal.fill(lazyPart(async () => (await import('./sharing/SharingModal')).SharingModal));
