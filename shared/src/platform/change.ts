/** A new value, or what makes it out of the present one. */
export type Change<Value, Current = Value> = Value | ((current: Current) => Value);

export const changed = <Value, Current extends Value>(
  change: Change<Value, Current>,
  current: Current,
): Value => (typeof change === 'function' ? (change as (now: Current) => Value)(current) : change);
