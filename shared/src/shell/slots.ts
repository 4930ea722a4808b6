import { defineSlot } from '@/platform/slots';
import type { OrgInvitationModalProps } from '@/team/types';
import type { ProfileSettingsModalProps } from '@/navigation/profile-modal';

/** Places in the shell that other domains fill: `AgentNav.fill(Panel)` when they load. */

interface OpenDialog {
  isOpen: boolean;
  onClose: () => void;
}

/** The sidebar's panels, one for each section. Until they come the page beside them says what is missing. */
export const AgentNav = defineSlot('AgentNav');
export const OutreachNav = defineSlot('OutreachNav');
export const ProspectNav = defineSlot('ProspectNav');
export const KnowledgeBaseSecondNav = defineSlot('KnowledgeBaseSecondNav');

/** The user's own settings. */
export const ProfileSettingsModal = defineSlot<ProfileSettingsModalProps>('ProfileSettingsModal');

/** The membership centre, which fills the dialog that the sidebar draws around it. */
export const CreditModal = defineSlot<{ onClose: () => void }>('CreditModal', undefined, 'fills');
export const CreditDetailModal = defineSlot<OpenDialog>('CreditDetailModal');
/** Inviting friends, and redeeming their codes. */
export const InvitationModal = defineSlot<OpenDialog>('InvitationModal');
/** The user's own shared links. */
export const SharingModal = defineSlot<OpenDialog>('SharingModal');

/** Asks whether to join; until it can be answered nothing asks. */
export const OrgInvitationModal = defineSlot<OrgInvitationModalProps>('OrgInvitationModal');

interface UrlPreviewOverlayProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose: () => void;
}
/** A page of the web site inside the client. */
export const UrlPreviewOverlay = defineSlot<UrlPreviewOverlayProps>('UrlPreviewOverlay');

/** What the open chat offers in the header of a phone-wide page. */
export const MobileChatSessionHeaderActions = defineSlot<{ variant: 'inline' }>(
  'MobileChatSessionHeaderActions',
);
