const LARGEST = 2 * 1024 * 1024;

/** What speaks against a pick of files, of which only the first is taken. */
export function complaintAbout(files: readonly Pick<File, 'type' | 'size'>[]): string | undefined {
  if (!files.every(({ type }) => /^(image|application)\//.test(type))) {
    return "You can't upload files of this type";
  }
  if (files[0]!.size > LARGEST) return 'File size must be less than or equal to 2MB.';
  return undefined;
}
