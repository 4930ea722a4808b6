import { nativeServices } from '@/platform/native-services';

/** Opens the App Store, the only place where its subscriptions can be changed. */
export const manageSubscriptions = (): void =>
  void nativeServices().openAddress?.('https://apps.apple.com/account/subscriptions');
