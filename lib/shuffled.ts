export const shuffled = <Entry>(list: Entry[]) =>
  list
    .map((entry) => ({ entry, at: Math.random() }))
    .sort((one, other) => one.at - other.at)
    .map(({ entry }) => entry);
