import { Refusal } from './http.ts';
import type { Row } from './installation.ts';

const abs = (value: bigint) => (value < 0n ? -value : value);

const write = (digits: bigint, places: number): string => {
  const text = String(abs(digits)).padStart(places + 1, '0');
  return `${digits < 0n ? '-' : ''}${text.slice(0, -places)}.${text.slice(-places)}`;
};

/** A decimal number, exact however long it gets: binary fractions lose a cent now and then. */
export class Decimal {
  private readonly digits: bigint;
  private readonly places: number;

  private constructor(digits: bigint, places: number) {
    this.digits = digits;
    this.places = places;
  }

  /** What is empty counts as 0. */
  static of(value: unknown): Decimal {
    const text = String(value ?? '') || '0';
    if (!/^-?(\d+\.?\d*|\.\d+)$/.test(text)) throw new Refusal(`"${text}" is not a number.`);
    const [whole, fraction = ''] = text.split('.');
    return new Decimal(BigInt(whole + fraction), fraction.length);
  }

  plus(other: Decimal): Decimal {
    const places = Math.max(this.places, other.places);
    return new Decimal(this.at(places) + other.at(places), places);
  }

  minus(other: Decimal): Decimal {
    return this.plus(new Decimal(-other.digits, other.places));
  }

  times(other: Decimal): Decimal {
    return new Decimal(this.digits * other.digits, this.places + other.places);
  }

  percent(rate: Decimal): Decimal {
    const product = this.times(rate);
    return new Decimal(product.digits, product.places + 2);
  }

  /** Whether somebody may write it so to the cent. Half a cent may go either way. */
  isAbout(written: Decimal): boolean {
    const gap = this.minus(written);
    return abs(gap.digits) * 200n <= 10n ** BigInt(gap.places);
  }

  /** To the cent; halves go away from zero. */
  toCents(): string {
    const unit = 10n ** BigInt(this.places);
    const cents = (abs(this.digits) * 200n + unit) / (unit * 2n);
    return write(this.digits < 0n ? -cents : cents, 2);
  }

  /** As many decimals as there are, but not less than two. */
  toString(): string {
    return write(this.at(Math.max(2, this.places)), Math.max(2, this.places));
  }

  private at(places: number): bigint {
    return this.digits * 10n ** BigInt(places - this.places);
  }
}

/** An amount as people write it in a currency. */
export function money(
  value: unknown,
  { symbol, decimal_separator, thousand_separator, placement }: Row,
): string {
  const [whole = '', cents] = Math.abs(Number(value)).toFixed(2).split('.');
  const grouped = whole.replace(/\d(?=(\d{3})+$)/g, `$&${thousand_separator}`);
  const digits = `${grouped}${decimal_separator}${cents}`;
  return `${Number(value) < 0 ? '-' : ''}${placement === 'after' ? digits + symbol : symbol + digits}`;
}
