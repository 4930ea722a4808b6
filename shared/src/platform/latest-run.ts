/**
 * Prevents outdated responses from being used. Call the returned function when a request starts; it returns a function
 * that tells whether the request is still the latest one.
 */
export function latestRun(): () => () => boolean {
  let latest = 0;
  return () => {
    latest += 1;
    const run = latest;
    return () => run === latest;
  };
}
