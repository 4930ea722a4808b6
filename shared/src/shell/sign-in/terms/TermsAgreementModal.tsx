import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { Button } from '@/design/controls/button';
import { GeneralModal } from '@/design/controls/modal';
import { closeLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { TermsLink } from './TermsLink';
import styles from './terms.module.css';

interface TermsAgreementModalProps {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
  navigation?: PhoneNavigator | undefined;
}

/** Asks the user to agree to the terms before signing in. */
export function TermsAgreementModal({
  visible,
  onClose,
  onConfirm,
  navigation: phoneNavigator,
}: TermsAgreementModalProps) {
  const openExternalUrl = useOpenExternalUrl();
  const readTerms = () => {
    onClose();
    // The terms are a page of the client, which the sign-in dialog would cover.
    closeLoginGate();
    phoneNavigator?.navigate('Terms');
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
          <div className={styles.buttons}>
            <Button onClick={onClose}>不同意</Button>
            <Button tone="primary" onClick={onConfirm}>
              同意
            </Button>
          </div>
        </div>
      }
    />
  );
}
