/*
 * Turns Lucide icons, bundled as SVG text, into data addresses that an ion-icon can show without
 * fetching a file.
 */
import banknote from 'lucide-static/icons/banknote.svg' with { loader: 'text' };
import clock from 'lucide-static/icons/clock.svg' with { loader: 'text' };
import document from 'lucide-static/icons/file-text.svg' with { loader: 'text' };
import pause from 'lucide-static/icons/pause.svg' with { loader: 'text' };
import personInCircle from 'lucide-static/icons/circle-user-round.svg' with { loader: 'text' };
import play from 'lucide-static/icons/play.svg' with { loader: 'text' };

/**
 * The SVG goes in as it is, so it must not contain a hash sign, which would begin the address's
 * fragment and cut the picture short.
 */
const asAddress = (svg: string) => `data:image/svg+xml;utf8,${svg}`;

/** Only calls show these, so they don't come with the app's first load. */
export const CALL_ICONS = {
  banknote: asAddress(banknote),
  clock: asAddress(clock),
  document: asAddress(document),
  pause: asAddress(pause),
  personInCircle: asAddress(personInCircle),
  play: asAddress(play),
};
