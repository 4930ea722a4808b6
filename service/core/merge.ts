type Fields = Record<string, unknown>;
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Merges changes into a configuration: records are merged, lists and other values replaced. */
export const merge = (value: Fields, changes: Fields): Fields => {
  const merged = { ...value };
  for (const [name, newValue] of Object.entries(changes)) {
    const oldValue = merged[name];
    merged[name] = isRecord(newValue) && isRecord(oldValue) ? merge(oldValue, newValue) : newValue;
  }
  return merged;
};
export const recordOrEmpty = (value: unknown): Fields => (isRecord(value) ? value : {});
