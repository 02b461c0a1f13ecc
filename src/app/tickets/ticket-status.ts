/** The ground of a status label: the CRM's own colour, lighter by a share. What is no colour becomes grey. */
export function adjustHexBrightness(color: string | null | undefined, share: number): string {
  const [, digits] = /^#?([\da-f]{6})$/i.exec(color ?? '') ?? [];
  return digits ? `color-mix(in srgb, #${digits}, #fff ${share * 100}%)` : 'rgb(148 147 147)';
}
