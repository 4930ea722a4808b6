import type { ProspectKeyContact } from '../data/key-contact';

export interface KeyContactCardProps {
  contact: ProspectKeyContact;
  surfaceBackground: string;
  companyBasicId: number;
  /** Only the owner can use paid actions. */
  canUnlock: boolean;
  /** Called after a paid action: the company's record has changed. */
  onUnlocked: () => void;
  onOpenEmailVerificationGuide: () => void;
}
