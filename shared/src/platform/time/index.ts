export {
  formatDesktopRelativeTimestamp,
  formatEmailTimestamp,
  formatRelativeOrFullTimestamp,
  formatUtcToLocal,
} from './format-timestamp';
export { formatRelativeTime } from './relative-time';
export { useIsBefore } from './is-before';
export { useTimeText, useCurrentMinute } from './minute-clock';
export { CLOCK_TOLERANCE_MS, readUtc } from './normalize-utc';
