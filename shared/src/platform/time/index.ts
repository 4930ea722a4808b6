export {
  formatDesktopRelativeTimestamp,
  formatEmailTimestamp,
  formatRelativeOrFullTimestamp,
  formatUtcToLocal,
} from './format-timestamp';
export { normalizeUtcTimestamp } from './normalize-utc';
