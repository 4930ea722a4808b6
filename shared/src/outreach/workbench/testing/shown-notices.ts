import { Toast, type ToastMessage } from '@/platform/toast';

interface Notice {
  message: ToastMessage;
  at: number;
  until: number;
}
const READING_MS = 2000;

/** Records which notices the user has had the time to read. */
export function recordNotices() {
  const notices: Notice[] = [];
  /** Times at which the user has pressed a button. */
  const presses: number[] = [];
  const stop = Toast.subscribe(({ message, visible }) => {
    const last = notices.at(-1);
    if (last?.until === Infinity && (last.message !== message || !visible)) last.until = Date.now();
    if (message && visible && last?.message !== message)
      notices.push({ message, at: Date.now(), until: Infinity });
  });
  const isRead = ({ at, until }: Notice) => until - at > READING_MS;
  const madeWayForPress = ({ at, until }: Notice) => presses.some((press) => press >= at && press <= until);
  const messagesSince = (time: number, isCounted: (notice: Notice) => boolean) =>
    notices.filter((notice) => notice.until > time && isCounted(notice)).map(({ message }) => message);
  return {
    stop,
    recordPress: () => void presses.push(Date.now()),
    readSince: (time: number) => messagesSince(time, isRead),
    /** Also those that have made way for the notice of the user's next press. */
    seenSince: (time: number) => messagesSince(time, (notice) => isRead(notice) || madeWayForPress(notice)),
  };
}
