type Fields = Record<string, unknown>;
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Lays a change over a configuration: records merge, lists are replaced, null stays null. */
export const merge = (value: Fields, change: Fields): Fields => {
  const merged = { ...value };
  for (const [name, wanted] of Object.entries(change)) {
    const known = merged[name];
    merged[name] = isRecord(wanted) && isRecord(known) ? merge(known, wanted) : wanted;
  }
  return merged;
};
export const recordOf = (value: unknown): Fields => (isRecord(value) ? value : {});
