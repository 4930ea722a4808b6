/**
 * Creates a value once for each owner, on the first call, and caches it as long as the owner exists. With a user's
 * store as owner, the value lives until sign-out; with an immutable record, as long as the record.
 */
export function onceFor<Owner extends object, Value, Others extends unknown[] = []>(
  create: (owner: Owner, ...others: Others) => Value,
): (owner: Owner, ...others: Others) => Value {
  const cache = new WeakMap<Owner, Value>();
  return (owner, ...others) => {
    let value = cache.get(owner);
    if (value === undefined) cache.set(owner, (value = create(owner, ...others)));
    return value;
  };
}
