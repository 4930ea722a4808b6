export interface PhoneBindUpgradeModalProps {
  visible: boolean;
  /** A phone number has been bound. */
  onClose: () => void;
  /** The user would rather sign out. */
  onExit: () => void;
  animationType?: 'fade' | 'slide';
  variant?: 'center' | 'bottomSheet';
}

/** Asks a user without a phone number to bind one. */
export function PhoneBindUpgradeModal(_: PhoneBindUpgradeModalProps) {
  return null;
}
