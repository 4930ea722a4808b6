import { defineSlot } from '@/platform/slots';
import type { OrgInvitationModalProps } from '@/team/types';
import type { ProfileSettingsModalProps } from '@/navigation/profile-modal';

/** Places in the shell that other domains fill: `AgentNav.fill(Panel)` when they load. */

interface OpenDialog {
  isOpen: boolean;
  onClose: () => void;
}

/** Panels of areas in the sidebar; empty until their domain has loaded. */
export const AgentNav = defineSlot('AgentNav');
export const OutreachNav = defineSlot('OutreachNav');
export const ProspectNav = defineSlot('ProspectNav');
export const KnowledgeBaseSecondNav = defineSlot('KnowledgeBaseSecondNav');

/** The user's own settings. */
export const ProfileSettingsModal = defineSlot<ProfileSettingsModalProps>('ProfileSettingsModal');

/** The content of the membership centre's dialog. */
export const CreditModal = defineSlot<{ onClose: () => void }>('CreditModal', { size: 'fills' });
export const CreditDetailModal = defineSlot<OpenDialog>('CreditDetailModal');
/** The dialog for inviting friends and redeeming their codes. */
export const InvitationModal = defineSlot<OpenDialog>('InvitationModal');
/** The dialog with the user's shared links. */
export const SharingModal = defineSlot<OpenDialog>('SharingModal');

/** Asks an invited user whether to join an organisation. */
export const OrgInvitationModal = defineSlot<OrgInvitationModalProps>('OrgInvitationModal');

interface UrlPreviewOverlayProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose: () => void;
}
/** A page of the web site inside the client. */
export const UrlPreviewOverlay = defineSlot<UrlPreviewOverlayProps>('UrlPreviewOverlay');

/** The actions of the open chat in the header of phone-wide pages. */
export const MobileChatSessionHeaderActions = defineSlot<{ variant: 'inline' }>(
  'MobileChatSessionHeaderActions',
);
