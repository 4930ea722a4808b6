/**
 * Polyfills for functions that the client uses: for Safari before 18, Firefox before 134, and older Chromium
 * in Chinese browsers and on Windows 7. Loaded before the client, and only when one is missing
 * (`tools/build/older-browsers.ts`). No imports allowed, and no newer function may be used before it is
 * defined.
 */
type Callback<Value = unknown> = (value: unknown, at: number) => Value;

const add = (to: object, functions: Record<string, unknown>): void => {
  for (const [name, value] of Object.entries(functions))
    if (!(name in to)) Object.defineProperty(to, name, { value, writable: true, configurable: true });
};

const toIndex = (length: number, at = 0): number => Math.trunc(at) + (at < 0 ? length : 0);

add(Object, {
  hasOwn: (record: object, name: PropertyKey) => Object.prototype.hasOwnProperty.call(record, name),
  groupBy(values: Iterable<unknown>, keyOf: Callback<string>) {
    const groups: Record<string, unknown[]> = Object.create(null);
    let at = 0;
    for (const value of values) (groups[keyOf(value, at++)] ??= []).push(value);
    return groups;
  },
});

const at = function (this: ArrayLike<unknown>, index?: number) {
  return this[toIndex(this.length, index)];
};
add(String.prototype, { at });
add(Object.getPrototypeOf(Uint8Array.prototype), { at });
add(Array.prototype, {
  at,
  findLastIndex(this: unknown[], predicate: (value: unknown, index: number, all: unknown[]) => unknown) {
    let index = this.length - 1;
    while (index >= 0 && !predicate(this[index], index, this)) index -= 1;
    return index;
  },
  toReversed(this: unknown[]) {
    // oxlint-disable-next-line unicorn/no-array-reverse -- implements `toReversed`
    return [...this].reverse();
  },
  toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number) {
    // oxlint-disable-next-line unicorn/no-array-sort -- implements `toSorted`
    return [...this].sort(compare);
  },
  toSpliced(this: unknown[], ...change: [number, number]) {
    const copy = [...this];
    copy.splice(...change);
    return copy;
  },
  with(this: unknown[], index: number, value: unknown) {
    const copy = [...this];
    const to = toIndex(copy.length, index);
    if (to < 0 || to >= copy.length) throw new RangeError('Invalid index');
    copy[to] = value;
    return copy;
  },
});
add(Array.prototype, {
  findLast(this: unknown[], predicate: () => unknown) {
    return this[this.findLastIndex(predicate)];
  },
});

const iterator = Object.getPrototypeOf(Object.getPrototypeOf([][Symbol.iterator]())) as object;
add(iterator, {
  *map(this: Iterable<unknown>, change: Callback) {
    let index = 0;
    for (const value of this) yield change(value, index++);
  },
  *filter(this: Iterable<unknown>, predicate: Callback) {
    let index = 0;
    for (const value of this) if (predicate(value, index++)) yield value;
  },
  *flatMap(this: Iterable<unknown>, change: Callback<Iterable<unknown>>) {
    let index = 0;
    for (const value of this) yield* change(value, index++);
  },
  *take(this: Iterable<unknown>, count: number) {
    if (count <= 0) return;
    let remaining = count;
    for (const value of this) {
      yield value;
      if (!(remaining -= 1)) return;
    }
  },
  *drop(this: Iterable<unknown>, count: number) {
    let remaining = count;
    for (const value of this)
      if (remaining > 0) remaining -= 1;
      else yield value;
  },
  toArray(this: Iterable<unknown>) {
    return [...this];
  },
  forEach(this: Iterable<unknown>, callback: Callback) {
    let index = 0;
    for (const value of this) callback(value, index++);
  },
  some(this: Iterable<unknown>, predicate: Callback) {
    let index = 0;
    for (const value of this) if (predicate(value, index++)) return true;
    return false;
  },
  every(this: Iterable<unknown>, predicate: Callback) {
    let index = 0;
    for (const value of this) if (!predicate(value, index++)) return false;
    return true;
  },
  find(this: Iterable<unknown>, predicate: Callback) {
    let index = 0;
    for (const value of this) if (predicate(value, index++)) return value;
    return undefined;
  },
  reduce(this: Iterable<unknown>, ...how: [(sum: unknown, value: unknown) => unknown]) {
    return [...this].reduce(...how);
  },
});
add(window, { Iterator: Object.assign(() => undefined, { prototype: iterator }) });

const difference = (some: Set<unknown>, others: Set<unknown>) =>
  new Set([...some].filter((one) => !others.has(one)));
add(Set.prototype, {
  union(this: Set<unknown>, others: Set<unknown>) {
    return new Set([...this, ...others.keys()]);
  },
  intersection(this: Set<unknown>, others: Set<unknown>) {
    return new Set([...this].filter((one) => others.has(one)));
  },
  difference(this: Set<unknown>, others: Set<unknown>) {
    return difference(this, others);
  },
  symmetricDifference(this: Set<unknown>, others: Set<unknown>) {
    return new Set([...difference(this, others), ...difference(new Set(others.keys()), this)]);
  },
  isSubsetOf(this: Set<unknown>, others: Set<unknown>) {
    return [...this].every((one) => others.has(one));
  },
  isSupersetOf(this: Set<unknown>, others: Set<unknown>) {
    return [...others.keys()].every((one) => this.has(one));
  },
  isDisjointFrom(this: Set<unknown>, others: Set<unknown>) {
    return ![...this].some((one) => others.has(one));
  },
});
add(Map, {
  groupBy(values: Iterable<unknown>, keyOf: Callback) {
    const groups = new Map<unknown, unknown[]>();
    let index = 0;
    for (const value of values) {
      const key = keyOf(value, index++);
      const group = groups.get(key);
      if (group) group.push(value);
      else groups.set(key, [value]);
    }
    return groups;
  },
});

add(Promise, {
  try: (callback: (...values: unknown[]) => unknown, ...values: unknown[]) =>
    new Promise((resolve) => resolve(callback(...values))),
  withResolvers() {
    let resolvers = {};
    const promise = new Promise((resolve, reject) => (resolvers = { resolve, reject }));
    return { promise, ...resolvers };
  },
});

const parse = (address: string, base?: string): URL | null => {
  try {
    return new URL(address, base);
  } catch {
    return null;
  }
};
add(URL, { parse, canParse: (address: string, base?: string) => parse(address, base) !== null });

add(AbortSignal, {
  timeout(after: number) {
    const controller = new AbortController();
    setTimeout(() => controller.abort(new DOMException('signal timed out', 'TimeoutError')), after);
    return controller.signal;
  },
  any(signals: Iterable<AbortSignal>) {
    const controller = new AbortController();
    for (const signal of signals) {
      const end = () => controller.abort(signal.reason);
      if (signal.aborted) end();
      else signal.addEventListener('abort', end, { once: true, signal: controller.signal });
    }
    return controller.signal;
  },
});

/** Copies records and lists; the client copies nothing else. */
const copy = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(copy);
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, copy(part)]));
};
add(window, { structuredClone: copy });

// `missing-code.ts` reports errors only after a recent click. Where that is unknown, they must be reported too.
add(navigator, { userActivation: { isActive: true } });
