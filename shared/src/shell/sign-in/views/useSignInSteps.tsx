import { isWechatLoginEnabled } from '@/core/auth';
import { useLoginStore } from '../login-store';
import { useRequireTermsAgreement } from '../terms/useRequireTermsAgreement';
import { proceedWechatWebLogin } from '../wechat/sign-in-with-wechat';

/** The actions of the sign-in cards. Those that sign in require agreement to the terms first. */
export function useSignInSteps() {
  const login = useLoginStore();
  const { requireAgreement, TermsAgreementModalElement } = useRequireTermsAgreement();
  const sendCode = async () => {
    const { handleMobileNextStep, setDesktopLoginStep } = login.getState();
    const errorText = await handleMobileNextStep(undefined, { skipNavigation: true });
    if (!errorText) setDesktopLoginStep('otp');
  };
  return {
    next: () => requireAgreement(sendCode),
    back: () => {
      login.getState().setError();
      login.getState().setDesktopLoginStep('emailPhone');
    },
    withWechat: isWechatLoginEnabled()
      ? () => requireAgreement(() => proceedWechatWebLogin(login))
      : undefined,
    TermsAgreementModalElement,
  };
}
