/** Removes invalid and duplicate ids, keeps the order. */
export const companyIds = (ids: readonly unknown[]): number[] => [
  ...new Set(ids.map(Number).filter((id) => Number.isInteger(id) && id > 0)),
];
