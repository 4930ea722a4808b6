/** Counts whole seconds down to a moment, however late the page's timers run; every start replaces the last. */
export function createCountdown(show: (seconds: number) => void) {
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => clearInterval(timer);
  return {
    start(seconds: number): void {
      stop();
      let end = Date.now() + seconds * 1000;
      let left = seconds;
      show(left);
      timer = setInterval(() => {
        // A clock that is put back, as after a start without a connection, must not add its hour to the wait.
        end = Math.min(end, Date.now() + left * 1000);
        left = Math.max(0, Math.round((end - Date.now()) / 1000));
        show(left);
        if (!left) stop();
      }, 1000);
    },
    stop,
  };
}
/** The service sends a new code after this many seconds at the earliest. */
export const RESEND_SECONDS = 60;
