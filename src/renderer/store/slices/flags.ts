/** The named flags of a document; an absent one counts as off. */
export const pickFlags = <const Name extends string>(
  names: readonly Name[],
  document: { [K in Name]?: boolean | null },
) => Object.fromEntries(names.map((name) => [name, document[name] === true])) as Record<Name, boolean>;

export const fillFlags = <const Name extends string, Value>(names: readonly Name[], value: Value) =>
  Object.fromEntries(names.map((name) => [name, value])) as Record<Name, Value>;
