/** The camera's data address as a file to upload. Nothing when it holds no picture. */
export function photoFile(dataUrl: string | undefined): File | undefined {
  const [, type, data] = /^data:(.*?);base64,(.+)$/s.exec(dataUrl ?? '') ?? [];
  if (!data) return undefined;
  try {
    const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0));
    return new File([bytes], `${Date.now()}.png`, { type });
  } catch {
    return undefined;
  }
}
