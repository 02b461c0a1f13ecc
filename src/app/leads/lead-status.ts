import { isOn } from '../core/values';
import { adjustHexBrightness, DANGER, WARNING } from '../records/pieces/statuses';
import type { Lead } from './lead';

interface LeadPill {
  /** The CRM's own word, or one that reads the same in every language. */
  text: string;
  ground: string | null;
  border: string | null | undefined;
  /** Without a ground, the word is written as the row around it. */
  ink: 'black' | 'white' | null;
}

/** A lead's state as its row shows it. Without a status, it has no ground either. */
export function pillOf(lead: Lead): LeadPill {
  const { status_name, color } = lead;
  const ink = status_name ? inkOn(color) : null;
  const mark = isOn(lead.lost)
    ? { text: 'Lost', color: DANGER }
    : isOn(lead.junk)
      ? { text: 'Junk', color: WARNING }
      : undefined;
  if (mark) {
    return { text: mark.text, ground: status_name ? mark.color : null, border: mark.color, ink };
  }
  const ground = adjustHexBrightness(color || '#757575', 0.25);
  return { text: status_name ?? '', ground: status_name ? ground : null, border: color, ink };
}

/** Whether black or white reads better on a colour, by its brightness. Unreadable ones get white. */
export function inkOn(color: string | null | undefined): 'black' | 'white' {
  const [r, g, b] = [0, 2, 4].map((at) =>
    parseInt((color ?? '').replace('#', '').slice(at, at + 2), 16),
  );
  return (r! * 299 + g! * 587 + b! * 114) / 1000 >= 128 ? 'black' : 'white';
}
