/*
 * Gathers the app's icons as SVG text and registers them with Ionicons under fixed names. The text
 * loader puts the content of each file into the bundle as a string, so that showing an icon needs
 * no further request. Registering turns each string into a data address and hands them all over in
 * one call. It has to happen before a screen asks for one of the names.
 */
import { addIcons } from 'ionicons';
import addLines from 'lucide-static/icons/list-plus.svg' with { loader: 'text' };
import addPerson from 'lucide-static/icons/user-round-plus.svg' with { loader: 'text' };
import addCircle from 'lucide-static/icons/circle-plus.svg' with { loader: 'text' };
import arrowTo from 'lucide-static/icons/arrow-right.svg' with { loader: 'text' };
import alert from 'lucide-static/icons/circle-alert.svg' with { loader: 'text' };
import back from 'lucide-static/icons/chevron-left.svg' with { loader: 'text' };
import bell from 'lucide-static/icons/bell.svg' with { loader: 'text' };
import camera from 'lucide-static/icons/camera.svg' with { loader: 'text' };
import check from 'lucide-static/icons/check.svg' with { loader: 'text' };
import close from 'lucide-static/icons/x.svg' with { loader: 'text' };
import copy from 'lucide-static/icons/copy.svg' with { loader: 'text' };
import down from 'lucide-static/icons/chevron-down.svg' with { loader: 'text' };
import edit from 'lucide-static/icons/square-pen.svg' with { loader: 'text' };
import eye from 'lucide-static/icons/eye.svg' with { loader: 'text' };
import eyeOff from 'lucide-static/icons/eye-off.svg' with { loader: 'text' };
import forward from 'lucide-static/icons/chevron-right.svg' with { loader: 'text' };
import gear from 'lucide-static/icons/settings.svg' with { loader: 'text' };
import language from 'lucide-static/icons/languages.svg' with { loader: 'text' };
import mail from 'lucide-static/icons/mail.svg' with { loader: 'text' };
import message from 'lucide-static/icons/message-circle.svg' with { loader: 'text' };
import moon from 'lucide-static/icons/moon.svg' with { loader: 'text' };
import palette from 'lucide-static/icons/palette.svg' with { loader: 'text' };
import person from 'lucide-static/icons/user-round.svg' with { loader: 'text' };
import plus from 'lucide-static/icons/plus.svg' with { loader: 'text' };
import scan from 'lucide-static/icons/scan-line.svg' with { loader: 'text' };
import send from 'lucide-static/icons/send.svg' with { loader: 'text' };
import signOut from 'lucide-static/icons/log-out.svg' with { loader: 'text' };
import trash from 'lucide-static/icons/trash-2.svg' with { loader: 'text' };
import warning from 'lucide-static/icons/triangle-alert.svg' with { loader: 'text' };
import wifiOff from '../../assets/icon/wifi-off.svg' with { loader: 'text' };
import wifiOutline from '../../assets/icon/wifi-outline.svg' with { loader: 'text' };

/**
 * The keys are the names that templates use, so renaming one means changing every place that asks
 * for it. Where a key has no value beside it, as with `back` or `bell`, the import's own name is
 * the icon's name, and renaming the import renames the icon. Names such as `close-outline` are
 * those of Ionicons' own set, but show the picture given here.
 */
const pictures = {
  add: plus,
  'add-circle': addCircle,
  'add-lines': addLines,
  'add-person': addPerson,
  'alert-circle-outline': alert,
  'arrow-to': arrowTo,
  back,
  bell,
  camera,
  check,
  'close-outline': close,
  copy,
  down,
  edit,
  'eye-outline': eye,
  'eye-off-outline': eyeOff,
  forward,
  gear,
  language,
  mail,
  message,
  moon,
  palette,
  person,
  scan,
  send,
  'sign-out': signOut,
  trash,
  warning,
  // Shown just when a browser can't fetch them any more.
  'wifi-off': wifiOff,
  'wifi-outline': wifiOutline,
};

/** One family of icons, under the names that screens and the control kit ask for. */
export function registerIcons(): void {
  // Ionicons recognises `;utf8,` as a sign that the markup follows as it is, and takes it from the
  // string instead of fetching an address. That is why the SVG is neither escaped nor turned into
  // base64.
  const asAddress = ([name, svg]: [string, string]) => [name, `data:image/svg+xml;utf8,${svg}`];
  // Each pair of name and picture becomes a pair of name and address, and the pairs become one
  // object again, the form `addIcons` takes.
  addIcons(Object.fromEntries(Object.entries(pictures).map(asAddress)));
}
