/**
 * Makes something once for each owner, when it is first asked for; it goes with him. What a user's store owns ends with
 * the session, what a record that is never changed in place owns ends with the record.
 */
export function onceFor<Owner extends object, Made, Others extends unknown[] = []>(
  make: (owner: Owner, ...others: Others) => Made,
): (owner: Owner, ...others: Others) => Made {
  const known = new WeakMap<Owner, Made>();
  return (owner, ...others) => {
    let made = known.get(owner);
    if (made === undefined) known.set(owner, (made = make(owner, ...others)));
    return made;
  };
}
