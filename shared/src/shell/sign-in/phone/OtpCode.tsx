/*
 * Wraps the code view in a page whose back button clears the error and the typed code, then leaves
 * the page.
 */
import { navigation } from '@/routing/navigation';
import { useLoginStore } from '../login-store';
import type { PhoneNavigator } from '@/routing/phone-navigator';
import { CodeView } from '../views/CodeView';
import { PhonePage } from './PhonePage';

/** The form for the six-digit code on phone-wide pages. */
export default function OtpCode({ navigation: phoneNavigator }: { navigation?: PhoneNavigator }) {
  const login = useLoginStore();
  const goBack = () => {
    login.getState().setError();
    login.getState().setLoginForm({ otpCode: '' });
    phoneNavigator?.goBack();
    // Without an earlier entry to return to, for instance after opening this page directly, it
    // goes to the address form by path.
    if (navigation.canGoBack()) navigation.goBack();
    else navigation.navigate('/login-form');
  };
  return (
    <PhonePage onBack={goBack}>
      <CodeView navigation={phoneNavigator} />
    </PhonePage>
  );
}
