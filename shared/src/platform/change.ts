/** A new value, or a function that computes it from the current one. */
export type Change<Value, Current = Value> = Value | ((current: Current) => Value);

export const applyChange = <Value, Current extends Value>(
  change: Change<Value, Current>,
  current: Current,
): Value => (typeof change === 'function' ? (change as (current: Current) => Value)(current) : change);
