import { lazyPart } from '@/platform/lazy-part';
import { OrgInvitationModal, SharingModal } from '@/shell/slots';

OrgInvitationModal.fill(lazyPart(async () => (await import('./OrgInvitationDialog')).OrgInvitationDialog));
SharingModal.fill(lazyPart(async () => (await import('./sharing/SharedLinksDialog')).SharedLinksDialog));
