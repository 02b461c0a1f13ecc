/** Chance that falls the same way every time, so that each installation starts with the same company. */
export class Dice {
  private state = 2166136261;

  constructor(seed: string) {
    for (const letter of seed) {
      this.state = Math.imul(this.state ^ letter.codePointAt(0)!, 16777619) >>> 0;
    }
  }

  /** From 0 up to, but not including, 1. */
  roll(): number {
    this.state = (this.state + 0x6d2b79f5) >>> 0;
    let mixed = this.state;
    mixed = Math.imul(mixed ^ (mixed >>> 15), mixed | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  }

  between(least: number, most: number): number {
    return least + Math.floor(this.roll() * (most - least + 1));
  }

  pick<T>(from: readonly T[]): T {
    return from[Math.floor(this.roll() * from.length)]!;
  }

  chance(of: number): boolean {
    return this.roll() < of;
  }
}
