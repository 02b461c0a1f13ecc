const LARGEST = 2 * 1024 * 1024;

/** What speaks against a pick of files, of which all are taken or only the first. */
export function complaintAbout(
  files: readonly Pick<File, 'name' | 'type' | 'size'>[],
  areAllTaken = false,
): string | undefined {
  if (!files.every(({ type }) => /^(image|application)\//.test(type))) {
    return "You can't upload files of this type";
  }
  const taken = areAllTaken ? files : files.slice(0, 1);
  const names = taken.filter(({ size }) => size > LARGEST).map(({ name }) => name);
  if (!names.length) return undefined;
  return areAllTaken
    ? `${names.join(', ')} file size must be less than or equal to 2MB.`
    : 'File size must be less than or equal to 2MB.';
}
