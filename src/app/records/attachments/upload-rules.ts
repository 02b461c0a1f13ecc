const LARGEST = 2 * 1024 * 1024;

/** What speaks against a pick of files. Only the first is taken, unless there are words for several. */
export function complaintAbout(
  files: readonly Pick<File, 'name' | 'type' | 'size'>[],
  tooLarge?: (names: string) => string,
): string | undefined {
  if (!files.every(({ type }) => /^(image|application)\//.test(type))) {
    return "You can't upload files of this type";
  }
  const taken = tooLarge ? files : files.slice(0, 1);
  const names = taken.filter(({ size }) => size > LARGEST).map(({ name }) => name);
  if (!names.length) return undefined;
  return tooLarge ? tooLarge(names.join(', ')) : 'File size must be less than or equal to 2MB.';
}
