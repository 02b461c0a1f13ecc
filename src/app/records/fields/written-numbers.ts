import { readNumber } from '../../core/formats/numbers';

/** What may stand around a number: a currency's sign or code, or that of a percentage. */
const AROUND = /^([+-]?)\s*(?:[\p{Sc}%]|[A-Z]{3}(?!-))?\s*|\s*(?:[\p{Sc}%]|[A-Z]{3})$/gu;

/** A whole number whose thousands are parted, and what may follow it: decimals, or a sign that more is to come. */
const GROUPED = /^[+-]?[1-9]\d*([.,'’\u066c\p{Zs}])\d{3}(\1\d{3})*(\1|(?!\1)[.,\u066b]\d*)?$/u;

/**
 * A number as people of any country write it, in the way that computers do; nothing when it is none. A single
 * sign before three digits parts thousands, unless the CRM begins the decimals with it.
 */
export function readWritten(written: string, decimal: string): string | undefined {
  const text = written
    .trim()
    .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/\u2212/g, '-')
    .replace(AROUND, '$1');
  const [, sign, more, rest] = GROUPED.exec(text) ?? [];
  const isGrouped = sign && (more || rest || sign !== decimal);
  const plain = (isGrouped ? text.replaceAll(sign, '') : text).replace(/[,\u066b]/, '.');
  return readNumber(plain) === undefined ? undefined : plain;
}

const isNumberField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'number';

/**
 * Number fields drop each sign that the browser's own language doesn't know, without a word: 12,50 would become
 * 1250. So what is typed or pasted gets into them in signs that they take.
 */
export function watchNumberFields(decimal: () => string): void {
  // Each browser reads a point, but one that writes a comma takes "12." for no number. That goes by the language
  // of its menus, as `Intl` does, and not by the one in which it asks for pages.
  const point = new Intl.NumberFormat().format(0.5).includes(',') ? ',' : '.';
  /** What somebody has written for the point in the field; nothing when that came in otherwise. */
  let sign: string | undefined;
  /** What somebody has made of the field since they came to it. */
  let made: string | undefined;
  let isInserting = false;

  const insert = (plain: string) => {
    isInserting = true;
    document.execCommand('insertText', false, plain.replace('.', point));
    isInserting = false;
  };

  /** Only what follows a sign tells whether it parts thousands. */
  const readAgain = (field: HTMLInputElement, added = '') => {
    const whole = sign && readWritten(field.value.replace('.', sign) + added, decimal());
    if (!whole || whole === field.value) return;
    field.select();
    insert(whole);
  };

  const takeSign = (field: HTMLInputElement, written: string) => {
    const isSecond = field.value.includes('.') && !String(getSelection());
    if (isSecond) return readAgain(field, written);
    insert('.');
    sign = written;
  };

  document.addEventListener('focusin', () => (sign = made = undefined));
  document.addEventListener('beforeinput', (event) => {
    const { target: field, data, inputType } = event;
    // What a keyboard puts together from signs, as it does with words, can't be replaced here.
    if (!isNumberField(field) || !data || !event.cancelable || isInserting) return;
    const plain = /^[-+.,\u066b]$/.test(data) ? data : readWritten(data, decimal());
    // Whoever has marked a part of what stands there means that part.
    const marked = String(getSelection()).length;
    const isPart = marked > 0 && marked < field.value.length;
    // Behind a 0 that stands there, "-5" would be no number, and "1,250" another one.
    const isFirst = plain && field.value && !Number(field.value) && field.value !== made && !isPart;
    if (isFirst) field.select();
    if (/^[.,\u066b]$/.test(data)) {
      event.preventDefault();
      return takeSign(field, data);
    }
    if (data.length > 1) {
      sign = undefined;
      // The arrow keys put in the next number, which is plain already.
      if (!isFirst && inputType === 'insertText' && plain === data) return;
    } else if (!plain || (plain === data && !isFirst)) return;
    event.preventDefault();
    if (plain) insert(plain);
  });
  document.addEventListener(
    'input',
    ({ target }) => {
      if (!isNumberField(target)) return;
      if (!isInserting) readAgain(target);
      made = target.value;
    },
    { capture: true },
  );
  // The wheel would count the number up or down, and leave the page where it is.
  document.addEventListener(
    'wheel',
    ({ target }) => {
      if (isNumberField(target)) target.blur();
    },
    { capture: true, passive: true },
  );
}
