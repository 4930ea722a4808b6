/** A countdown in seconds that stays accurate when timers are delayed. A new start replaces the current one. */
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
        // If the system clock is set back, the countdown must not become longer.
        end = Math.min(end, Date.now() + left * 1000);
        left = Math.max(0, Math.round((end - Date.now()) / 1000));
        show(left);
        if (!left) stop();
      }, 1000);
    },
    stop,
  };
}
/** Minimum time between two verification codes. */
export const RESEND_SECONDS = 60;
