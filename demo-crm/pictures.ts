import type { Profile } from './installation.ts';
import { Dice } from './dice.ts';

/** A face for somebody whose photo nobody took. */
export function portrait(id: string): string {
  const dice = new Dice(`face ${id}`);
  const skin = dice.pick(['#f2c9a8', '#d9a07a', '#a9714b', '#7a4b30', '#f6d7c1']);
  const hair = dice.pick(['#8a4a2b', '#2b211c', '#c98d3f', '#5b5b66', '#3b2a4a']);
  const shirt = dice.pick(['#24506b', '#6b2440', '#2f6b4a', '#4a3f8a', '#8a5a24']);
  const ground = dice.pick(['#cfe6de', '#e6dccf', '#d4dcec', '#ecd4dc']);
  const long = dice.chance(0.5) ? `<path d="M28 48c0-30 44-30 44 0v28H28z" fill="${hair}"/>` : '';
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect width="100" height="100" fill="${ground}"/>${long}<path d="M18 104c0-26 14-32 32-32s32 6 32 32z" fill="${shirt}"/><rect x="43" y="60" width="14" height="16" rx="7" fill="${skin}"/><ellipse cx="50" cy="47" rx="16" ry="19" fill="${skin}"/><path d="M33 44c0-24 34-24 34 0-8-2-14-6-17-10-3 4-9 8-17 10z" fill="${hair}"/></svg>`;
}

export const logo = ({ color }: Profile): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect width="100" height="100" fill="#fff"/><path d="M50 20 84 78H16z" fill="${color}"/><path d="M50 48 67 78H33z" fill="#1b2a4a"/></svg>`;

/** In place of a picture that isn't there. */
export const nobody =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><rect width="100" height="100" fill="#d8dde3"/><circle cx="50" cy="40" r="17" fill="#9aa5b1"/><path d="M18 96c0-26 14-34 32-34s32 8 32 34z" fill="#9aa5b1"/></svg>';
