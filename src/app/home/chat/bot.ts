/** The assistant's name, the same in every language. */
export const BOT = 'TAV AI Bot';
