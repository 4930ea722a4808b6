import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
import type { OrgInvitationModalProps } from '@/team/types';
import type { ProfileSettingsModalProps } from '@/navigation/profile-modal';

/** Places in the shell that other domains fill: `AgentNav.fill(Panel)` when they load. */

interface OpenDialog {
  isOpen: boolean;
  onClose: () => void;
}
const placeholders = () => import('./slot-placeholder');
const openDialog = (title: string) =>
  lazyPart(async () =>
    (await placeholders()).dialogPlaceholder<OpenDialog>(title, ({ isOpen, onClose }) => ({
      visible: isOpen,
      onClose,
    })),
  );

/** The sidebar's panels, one for each section. Until they come the page beside them says what is missing. */
export const AgentNav = defineSlot('AgentNav');
export const OutreachNav = defineSlot('OutreachNav');
export const ProspectNav = defineSlot('ProspectNav');
export const KnowledgeBaseSecondNav = defineSlot('KnowledgeBaseSecondNav');

/** The user's own settings. */
export const ProfileSettingsModal = defineSlot<ProfileSettingsModalProps>('ProfileSettingsModal');

/** The membership centre, which fills the dialog that the sidebar draws around it. */
export const CreditModal = defineSlot<{ onClose: () => void }>(
  'CreditModal',
  lazyPart(async () => (await placeholders()).dialogContentPlaceholder('会员中心')),
);
export const CreditDetailModal = defineSlot<OpenDialog>('CreditDetailModal', openDialog('积分详情'));
/** Inviting friends, and redeeming their codes. */
export const InvitationModal = defineSlot<OpenDialog>('InvitationModal', openDialog('邀请好友'));
/** The user's own shared links. */
export const SharingModal = defineSlot<OpenDialog>('SharingModal', openDialog('我共享的链接'));

/** Asks whether to join; until it can be answered nothing asks. */
export const OrgInvitationModal = defineSlot<OrgInvitationModalProps>('OrgInvitationModal');

export interface UrlPreviewOverlayProps {
  url: string;
  title: string;
  isMobile: boolean;
  onClose: () => void;
}
/** A page of the web site inside the client. */
export const UrlPreviewOverlay = defineSlot<UrlPreviewOverlayProps>(
  'UrlPreviewOverlay',
  lazyPart(async () =>
    (await placeholders()).dialogPlaceholder('会员中心', ({ onClose }) => ({ visible: true, onClose })),
  ),
);

/** What the open chat offers in the header of a phone-wide page. */
export const MobileChatSessionHeaderActions = defineSlot<{ variant: 'inline' }>(
  'MobileChatSessionHeaderActions',
);
