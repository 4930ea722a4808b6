import { useCallback, useRef, useState } from 'react';
import { useLoginStore } from '../login-store';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { TermsAgreementModal } from './TermsAgreementModal';

type Action = () => unknown;
type RequireAgreement = (action: Action) => void;

/** Makes a way of signing in wait until the user has agreed to the terms. */
export function useRequireTermsAgreement(navigation?: PhoneNavigator) {
  const login = useLoginStore();
  const [asked, setAsked] = useState(false);
  const waiting = useRef<Action | null>(null);
  const requireAgreement: RequireAgreement = useCallback(
    (action) => {
      if (login.getState().agreedToTerms) return void action();
      waiting.current = action;
      setAsked(true);
    },
    [login],
  );
  const answer = (agreed: boolean) => {
    const action = waiting.current;
    waiting.current = null;
    setAsked(false);
    if (!agreed) return;
    login.getState().setAgreedToTerms(true);
    action?.();
  };
  return {
    requireAgreement,
    TermsAgreementModalElement: (
      <TermsAgreementModal
        visible={asked}
        onClose={() => answer(false)}
        onConfirm={() => answer(true)}
        navigation={navigation}
      />
    ),
  };
}
