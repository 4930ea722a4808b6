import { sharedPart } from '@/platform/shared-part';

/** What the shell shows of the domains, fetched when it is first drawn. */

/** The sidebar's panels, one for each section. */
export const AgentNav = sharedPart(async () => (await import('@/agents/navigation/AgentNav')).AgentNav);
export const OutreachNav = sharedPart(
  async () => (await import('@/outreach/navigation/OutreachNav')).OutreachNav,
);
export const ProspectNav = sharedPart(
  async () => (await import('@/prospects/page/nav/ProspectNav')).ProspectNav,
);
export const KnowledgeBaseSecondNav = sharedPart(
  async () => (await import('@/knowledge-base/navigation/KnowledgeBaseSecondNav')).KnowledgeBaseSecondNav,
);

/** The user's own settings. */
export const ProfileSettingsModal = sharedPart(
  async () => (await import('@/account/settings/ProfileSettingsModal')).ProfileSettingsModal,
);

/** The membership centre, which fills the dialog that the sidebar draws around it. */
export const CreditModal = sharedPart(
  async () => (await import('@/credit/centre/CreditModal')).CreditModal,
  'fills',
);
export const CreditDetailModal = sharedPart(
  async () => (await import('@/credit/ledger/CreditDetailModal')).CreditDetailModal,
);
/** Inviting friends, and redeeming their codes. */
export const InvitationModal = sharedPart(
  async () => (await import('@/credit/invitation/InvitationModal')).InvitationModal,
);
/** The user's own shared links. */
export const SharingModal = sharedPart(
  async () => (await import('@/team/sharing/SharingModal')).SharingModal,
);
/** Asks whether to join a team. */
export const OrgInvitationModal = sharedPart(
  async () => (await import('@/team/OrgInvitationModal')).OrgInvitationModal,
);
