/** A countdown in seconds that stays accurate when timers are delayed. A new start replaces the current one. */
export function createCountdown(show: (seconds: number) => void) {
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => clearInterval(timer);
  return {
    start(seconds: number): void {
      stop();
      let end = Date.now() + seconds * 1000;
      let secondsLeft = seconds;
      show(secondsLeft);
      timer = setInterval(() => {
        // If the system clock is set back, the countdown must not become longer.
        end = Math.min(end, Date.now() + secondsLeft * 1000);
        secondsLeft = Math.max(0, Math.round((end - Date.now()) / 1000));
        show(secondsLeft);
        if (!secondsLeft) stop();
      }, 1000);
    },
    stop,
  };
}
/** Minimum time between two verification codes. */
export const RESEND_SECONDS = 60;
