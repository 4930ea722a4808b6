export {
  formatDesktopRelativeTimestamp,
  formatEmailTimestamp,
  formatRelativeOrFullTimestamp,
  formatUtcToLocal,
} from './format-timestamp';
export { formatRelativeTime } from './relative-time';
export { normalizeUtcTimestamp } from './normalize-utc';
