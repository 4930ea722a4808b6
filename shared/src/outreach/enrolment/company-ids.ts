/** Each valid id once, in the order given. */
export const companyIds = (ids: readonly unknown[]): number[] => [
  ...new Set(ids.map(Number).filter((id) => Number.isInteger(id) && id > 0)),
];
