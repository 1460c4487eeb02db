/** Data that every organization, person … has of its own, made when it is first asked for. */
export function kept<K extends object, T>(make: (of: K) => T): (of: K) => T {
  const all = new WeakMap<K, T>();
  return (of) => {
    const known = all.get(of);
    if (known !== undefined) return known;
    const made = make(of);
    all.set(of, made);
    return made;
  };
}
