import type { AgentPromptSlots } from './record';

/** `hunter`: a run also searches key contacts, which costs more; `self`: it does not. */
export type ContactsChoice = 'hunter' | 'self';

/** The search for key contacts is on by default. */
export const isContactPolicyEnabled = ({ contact_policy }: AgentPromptSlots): boolean =>
  contact_policy?.enabled !== false;
export const contactPolicyAcceptsEmail = ({ contact_policy }: AgentPromptSlots): boolean =>
  contact_policy?.accepted_channels?.includes('email') ?? false;
