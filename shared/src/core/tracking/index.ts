export { EventTrackingProvider, trackEvent, useEventTracking } from './event-tracking';
