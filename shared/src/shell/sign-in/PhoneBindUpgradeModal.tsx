import { Suspense, useEffect, useState } from 'react';
import { useAutoOpen } from '@/design/overlay';
import { lazyPart } from '@/platform/lazy-part';

export interface PhoneBindUpgradeModalProps {
  visible: boolean;
  /** Called when a phone number has been bound. */
  onClose: () => void;
  /** Called when the user signs out instead. */
  onExit: () => void;
  animationType?: 'fade' | 'slide';
  variant?: 'center' | 'bottomSheet';
}

// Loaded on demand, as few users need it.
const PhoneBindDialog = lazyPart(async () => (await import('./phone-bind/PhoneBindDialog')).PhoneBindDialog);

/** On phones the sheet opens only after the page has rendered. */
const MOBILE_SHOW_DELAY_MS = 800;

/** Asks a user without a phone number to bind one, once they are idle. */
export function PhoneBindUpgradeModal(props: PhoneBindUpgradeModalProps) {
  const { visible, variant = 'center' } = props;
  const delay = variant === 'bottomSheet' ? MOBILE_SHOW_DELAY_MS : 0;
  const [settled, setSettled] = useState(false);
  useEffect(() => {
    if (!visible || !delay) return;
    const timer = setTimeout(() => setSettled(true), delay);
    return () => {
      clearTimeout(timer);
      setSettled(false);
    };
  }, [delay, visible]);
  const isVisible = useAutoOpen(visible && (settled || !delay), PhoneBindDialog.preload);
  return isVisible ? (
    <Suspense fallback={null}>
      <PhoneBindDialog {...props} />
    </Suspense>
  ) : null;
}
