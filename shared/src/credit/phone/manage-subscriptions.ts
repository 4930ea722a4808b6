import { nativeServices } from '@/platform/native-services';

/** Only the phone's store changes or ends what it renews. */
export const manageSubscriptions = (): void =>
  void nativeServices().openAddress?.('https://apps.apple.com/account/subscriptions');
