import type { ProspectKeyContact } from '../data/key-contact';

export interface KeyContactCardProps {
  contact: ProspectKeyContact;
  surfaceBackground: string;
  companyBasicId: number;
  /** Only the owner can use paid actions. */
  canUnlock: boolean;
  /** Called after an action that may have changed the company's record. */
  onUnlocked: () => void;
  /** Without it, the address has no help button. */
  onOpenEmailVerificationGuide?: (() => void) | undefined;
}
