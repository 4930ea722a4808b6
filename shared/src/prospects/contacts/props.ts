import type { ProspectKeyContact } from '../data/key-contact';

export interface KeyContactCardProps {
  contact: ProspectKeyContact;
  surfaceBackground: string;
  companyBasicId: number;
  /** Paid channels are for the owner. */
  canUnlock: boolean;
  /** Something was paid for: the company has more to show. */
  onUnlocked: () => void;
  onOpenEmailVerificationGuide: () => void;
}
export interface EmailVerificationGuideModalProps {
  visible: boolean;
  onClose: () => void;
}
