import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { GeneralModal } from '@/design/controls/modal';
import { NextStepButton } from '@/design/controls/step-button';
import { closeLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import type { PhoneNavigator } from '../store/phone-navigator';
import { TermsLink } from './TermsLink';
import styles from './terms.module.css';

interface TermsAgreementModalProps {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
  navigation?: PhoneNavigator | undefined;
}

/** Asks for the agreement that signing in needs. */
export function TermsAgreementModal({
  visible,
  onClose,
  onConfirm,
  navigation: phone,
}: TermsAgreementModalProps) {
  const openExternalUrl = useOpenExternalUrl();
  const readTerms = () => {
    onClose();
    // The terms are a page of the client: they could not be read under the sign-in dialog.
    closeLoginGate();
    phone?.navigate('Terms');
    navigation.navigate('/terms');
  };
  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      showButton={false}
      contentPadding={0}
      width={400}
      maxWidth="95%"
      borderRadius={16}
      accessibilityLabel="用户协议及隐私政策"
      formContent={
        <div className={styles.dialog}>
          <h2>用户协议及隐私政策</h2>
          <p>
            我已阅读并同意 澜策 的 <TermsLink text="用户协议" onPress={readTerms} /> 和{' '}
            <TermsLink text="隐私政策" onPress={() => openExternalUrl(serviceWebAddress('/privacy'))} />
          </p>
          <div className={styles.answers}>
            <NextStepButton
              text="不同意"
              onPress={onClose}
              backgroundColor="var(--c-bg-1)"
              borderColor="var(--c-border-1)"
              textColor="var(--c-text-1)"
              borderRadius={8}
              paddingVertical={10}
              paddingHorizontal={20}
              textSize={14}
            />
            <NextStepButton
              text="同意"
              onPress={onConfirm}
              borderRadius={8}
              paddingVertical={10}
              paddingHorizontal={24}
              textSize={14}
            />
          </div>
        </div>
      }
    />
  );
}
