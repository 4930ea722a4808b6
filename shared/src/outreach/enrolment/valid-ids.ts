/** Converts ids to numbers and removes invalid and duplicate ones. Keeps the order. */
export const toValidIds = (ids: readonly unknown[]): number[] => [
  ...new Set(ids.map(Number).filter((id) => Number.isInteger(id) && id > 0)),
];
