import type { AgentPromptSlots } from './record';

/** Key contacts are searched for unless that is switched off. */
export const isContactPolicyEnabled = ({ contact_policy }: AgentPromptSlots): boolean =>
  contact_policy?.enabled !== false;
export const contactPolicyAcceptsEmail = ({ contact_policy }: AgentPromptSlots): boolean =>
  contact_policy?.accepted_channels?.includes('email') ?? false;
