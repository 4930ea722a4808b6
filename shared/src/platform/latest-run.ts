/** Prevents outdated responses from being used: of the requests started here, only the latest is current. */
export function latestRun() {
  let latest: object | null = null;
  return {
    /** Call it when a request starts. Returns a function that tells whether this request is still current. */
    start: (): (() => boolean) => {
      const run = {};
      latest = run;
      return () => run === latest;
    },
    /** Makes a running request outdated without starting another. */
    cancel: (): void => {
      latest = null;
    },
  };
}
