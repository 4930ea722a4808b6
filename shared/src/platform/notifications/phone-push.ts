/** On phones the system's push service notifies; the desktop and the web have nothing to do here. */
export const showLocalPush = (_request?: unknown): null => null;
export const dismissLocalPush = (_id?: unknown): void => {};
const inAppPush = { show: showLocalPush, dismiss: dismissLocalPush };
export const useInAppPush = () => inAppPush;
export const clearPushTokenCache = (): void => {};
export const isNotificationPermissionGranted = (): Promise<boolean> => Promise.resolve(false);
export const openAppNotificationSettings = (): Promise<void> => Promise.resolve();
export const registerDevicePushTokenIfPossible = (): Promise<null> => Promise.resolve(null);
