export {
  EventTrackingProvider,
  postEventTracking,
  trackEvent,
  useEventTracking,
  type EventTrackingContextValue,
} from './event-tracking';
export {
  hasSeenChatPromoLargeCardPreview,
  markChatPromoLargeCardPreviewSeen,
} from './promotion-preview-flag';
