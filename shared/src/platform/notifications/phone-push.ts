import { nativeServices } from '../native-services';

/** Push notifications of native phone clients; without effect on the desktop and the web. */
export const showLocalPush = (_request?: unknown): null => null;
export const dismissLocalPush = (_id?: unknown): void => {};
const inAppPush = { show: showLocalPush, dismiss: dismissLocalPush };
export const useInAppPush = () => inAppPush;
export const clearPushTokenCache = (): void => {};
export const isNotificationPermissionGranted = async (): Promise<boolean> =>
  (await nativeServices().push?.isPermitted?.()) ?? false;
export const openAppNotificationSettings = async (): Promise<void> => nativeServices().push?.openSettings?.();
export const registerDevicePushTokenIfPossible = async (): Promise<void> => nativeServices().push?.register();
