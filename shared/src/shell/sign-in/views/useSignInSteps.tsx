import { isSwitchedOn } from '@/core/settings';
import { useLoginStore } from '../login-store';
import { useRequireTermsAgreement } from '../terms/useRequireTermsAgreement';
import { signInWithWechat } from '../wechat/sign-in-with-wechat';

/** What the buttons of a card with both views do; each way in waits for the agreement to the terms. */
export function useSignInSteps() {
  const login = useLoginStore();
  const { requireAgreement, TermsAgreementModalElement } = useRequireTermsAgreement();
  const sendCode = async () => {
    const { handleMobileNextStep, setDesktopLoginStep } = login.getState();
    const failed = await handleMobileNextStep(undefined, { skipNavigation: true });
    if (!failed) setDesktopLoginStep('otp');
  };
  return {
    next: () => requireAgreement(sendCode),
    back: () => {
      login.getState().setError();
      login.getState().setDesktopLoginStep('emailPhone');
    },
    /** Absent where this deployment has no sign-in with WeChat. */
    withWechat: isSwitchedOn('ENABLE_WECHAT_LOGIN')
      ? () => requireAgreement(() => signInWithWechat(login))
      : undefined,
    TermsAgreementModalElement,
  };
}
