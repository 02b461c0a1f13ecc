/** An endpoint's name as a title: "call_logs" reads "Call Logs". */
export const titleOf = (endpoint: string): string =>
  endpoint
    .replace('_', ' ')
    .toLowerCase()
    .replace(/[\p{L}\p{N}]+/gu, (word) => word[0]!.toUpperCase() + word.slice(1));
