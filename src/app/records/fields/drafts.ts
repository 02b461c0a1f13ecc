/** As long as the text editor offers a draft. */
export const DRAFT_LASTS = 20 * 60_000;

/** All of the text editor's, or those of some age: it only removes an old one when the same text is opened again. */
export function removeDrafts(age = 0): void {
  for (const key of Object.keys(localStorage)) {
    const [, draft] = /^(.+-\/.+-)time$/.exec(key) ?? [];
    if (!draft || Date.now() - Number(localStorage.getItem(key)) < age) continue;
    localStorage.removeItem(key);
    localStorage.removeItem(`${draft}draft`);
  }
}
