import { crc32, deflateSync } from 'node:zlib';
import { Dice } from './dice.ts';
import type { Profile } from './installation.ts';

/** Some part of a picture, which is 100 wide and 100 high. */
type Shape = (x: number, y: number) => boolean;
/** What is painted, from the ground up. */
type Layers = readonly (readonly [color: string, shape: Shape])[];

const SIDE = 96;
/** Each pixel mixes the colours of four points, so that edges are smooth. */
const POINTS = [0.25, 0.75].flatMap((down) => [0.25, 0.75].map((right) => ({ right, down })));

const everywhere: Shape = () => true;
const both =
  (one: Shape, other: Shape): Shape =>
  (x, y) =>
    one(x, y) && other(x, y);
const oval =
  (atX: number, atY: number, width: number, height: number): Shape =>
  (x, y) =>
    ((x - atX) / width) ** 2 + ((y - atY) / height) ** 2 <= 1;
const box =
  (left: number, top: number, right: number, bottom: number): Shape =>
  (x, y) =>
    x >= left && x <= right && y >= top && y <= bottom;
const peak =
  (top: number): Shape =>
  (x, y) =>
    y <= 78 && y - top >= Math.abs(x - 50) * 1.7;

/** As a CRM keeps photos: in pixels, which a phone shows with less effort than a drawing. */
function painted(layers: Layers): Buffer {
  const fromTop = layers.toReversed().map(([color, shape]) => ({
    shape,
    parts: [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16)),
  }));
  const lines = Buffer.alloc(SIDE * (1 + SIDE * 3));
  for (let row = 0; row < SIDE; row++) {
    for (let column = 0; column < SIDE; column++) {
      const points = POINTS.map(({ right, down }) => {
        const x = ((column + right) * 100) / SIDE;
        const y = ((row + down) * 100) / SIDE;
        return fromTop.find(({ shape }) => shape(x, y))!.parts;
      });
      const mixed = [0, 1, 2].map(
        (part) => points.reduce((sum, parts) => sum + parts[part]!, 0) / points.length,
      );
      // Each line begins with how it was filtered: not at all.
      lines.set(mixed, row * (1 + SIDE * 3) + 1 + column * 3);
    }
  }
  return png(lines);
}

function png(lines: Buffer): Buffer {
  const head = Buffer.alloc(13);
  head.writeUInt32BE(SIDE, 0);
  head.writeUInt32BE(SIDE, 4);
  // Eight bits for each of red, green and blue.
  head.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(lines)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), content]);
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(content.length);
  check.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, check]);
}

/** A face for somebody whose photo nobody took. */
export function portrait(id: string): Buffer {
  const dice = new Dice(`face ${id}`);
  const skin = dice.pick(['#f2c9a8', '#d9a07a', '#a9714b', '#7a4b30', '#f6d7c1']);
  const hair = dice.pick(['#8a4a2b', '#2b211c', '#c98d3f', '#5b5b66', '#3b2a4a']);
  const shirt = dice.pick(['#24506b', '#6b2440', '#2f6b4a', '#4a3f8a', '#8a5a24']);
  const ground = dice.pick(['#cfe6de', '#e6dccf', '#d4dcec', '#ecd4dc']);
  const isLong = dice.chance(0.5);
  const fringe: Shape = (x, y) => y <= 34 + Math.abs(x - 50) * 0.6;
  return painted([
    [ground, everywhere],
    [hair, (x, y) => isLong && (oval(50, 48, 22, 23)(x, y) || box(28, 48, 72, 76)(x, y))],
    [shirt, oval(50, 104, 32, 32)],
    [skin, box(43, 60, 57, 74)],
    [skin, oval(50, 47, 16, 19)],
    [hair, both(oval(50, 44, 17, 18), fringe)],
  ]);
}

export const logo = ({ color }: Profile): Buffer =>
  painted([
    ['#ffffff', everywhere],
    [color, peak(20)],
    ['#1b2a4a', peak(48)],
  ]);

/** In place of a picture that isn't there. */
export const nobody = painted([
  ['#d8dde3', everywhere],
  ['#9aa5b1', oval(50, 40, 17, 17)],
  ['#9aa5b1', oval(50, 96, 32, 34)],
]);
