/** Numbers the runs of one load, so that only the latest one writes its result. */
export function latestRun(): () => () => boolean {
  let latest = 0;
  return () => {
    latest += 1;
    const mine = latest;
    return () => mine === latest;
  };
}
