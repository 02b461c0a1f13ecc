const isPlace = (name: string | undefined): boolean => /^\d+$/.test(name ?? '');

/**
 * PHP writes a list that has lost one of its entries as an object, with their places for names. Here it is a
 * list again, wherever in an answer it stands.
 */
export function withLists(answer: unknown): unknown {
  if (typeof answer !== 'object' || answer === null) return answer;
  const members = answer as Record<string, unknown>;
  const names = Object.keys(members);
  for (const name of names) members[name] = withLists(members[name]);
  // Names that are numbers come before all others.
  return !Array.isArray(answer) && isPlace(names.at(-1)) ? Object.values(members) : answer;
}
