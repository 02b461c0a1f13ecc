const ROWS = 60;

/** The letters that PDF's own fonts have beyond Latin-1. */
const EXTRA: Record<string, number> = {
  '€': 0x80,
  '–': 0x96,
  '‘': 0x91,
  '’': 0x92,
  '“': 0x93,
  '”': 0x94,
  Š: 0x8a,
  š: 0x9a,
  Ž: 0x8e,
  ž: 0x9e,
};

/** A text in the fonts' own code. Letters that they lack lose their accents or turn into a question mark. */
const encoded = (text: string): string =>
  Array.from(text.normalize('NFC'), (letter) => {
    const code = EXTRA[letter] ?? letter.charCodeAt(0);
    if (code < 256) return String.fromCharCode(code);
    const bare = letter.normalize('NFD').charAt(0);
    return bare < '\x7f' ? bare : '?';
  })
    .join('')
    .replace(/[()\\]/g, String.raw`\$&`);

/** Lines of text on as many sheets of paper as they take, as a PDF. */
export function paper(lines: string[]): Buffer {
  const sheets = Array.from({ length: Math.ceil(lines.length / ROWS) }, (_, index) =>
    lines.slice(index * ROWS, (index + 1) * ROWS),
  );
  const pageAt = (sheet: number) => 4 + sheet * 2;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${sheets.map((_, index) => `${pageAt(index)} 0 R`).join(' ')}] /Count ${sheets.length} >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>',
    ...sheets.flatMap((sheet, index) => {
      const rows = sheet.map((line) => `(${encoded(line)}) Tj T*`).join('\n');
      const text = `BT /F1 10 Tf 12 TL 48 780 Td\n${rows}\nET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${pageAt(index) + 1} 0 R /Resources << /Font << /F1 3 0 R >> >> >>`,
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
      ];
    }),
  ];
  let pdf = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = pdf.length;
    pdf += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${pdf.length}\n%%EOF\n`;
  return Buffer.from(pdf + table + end, 'latin1');
}
