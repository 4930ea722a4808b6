export {
  detectNotificationSupport,
  readPermission,
  requestBrowserNotificationPermission,
} from './permission';
export {
  APP_NOTIFICATION_BRAND,
  buildWebNotificationBody,
  onEarlierNotificationClick,
  notificationClickHandlers,
  showBrowserNotification,
  showHostNotification,
  type SystemNotificationRequest,
} from './show-notification';
export { useNotification } from './use-notification';
export * from './phone-push';
