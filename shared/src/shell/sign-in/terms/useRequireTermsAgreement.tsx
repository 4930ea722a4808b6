import { useCallback, useRef, useState } from 'react';
import { useLoginStore } from '../login-store';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { TermsAgreementModal } from './TermsAgreementModal';

type Action = () => unknown;
type RequireAgreement = (action: Action) => void;

/** Runs a sign-in action only after the user has agreed to the terms. */
export function useRequireTermsAgreement(navigation?: PhoneNavigator) {
  const login = useLoginStore();
  const [isAsking, setAsking] = useState(false);
  const pendingAction = useRef<Action | null>(null);
  const requireAgreement: RequireAgreement = useCallback(
    (action) => {
      if (login.getState().agreedToTerms) return void action();
      pendingAction.current = action;
      setAsking(true);
    },
    [login],
  );
  const handleChoice = (agreed: boolean) => {
    const action = pendingAction.current;
    pendingAction.current = null;
    setAsking(false);
    if (!agreed) return;
    login.getState().setAgreedToTerms(true);
    action?.();
  };
  return {
    requireAgreement,
    TermsAgreementModalElement: (
      <TermsAgreementModal
        visible={isAsking}
        onClose={() => handleChoice(false)}
        onConfirm={() => handleChoice(true)}
        navigation={navigation}
      />
    ),
  };
}
