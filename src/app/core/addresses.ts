/** The address without its query and fragment, which hold what users typed. */
export const pathOf = (address: string): string => address.split(/[?#]/, 1)[0] ?? '';

export const isAbsolute = (address: string): boolean => /^(https?:)?\/\//i.test(address);

export const isWebAddress = (text: string): boolean =>
  /^https?:\/\//i.test(text) && URL.canParse(text);

export const originOf = (address: string): string =>
  URL.canParse(address) ? new URL(address).origin : '';

/** An address without what doesn't tell it from others: letter case of the host, a slash at the end. */
export function addressOf(address: string): string {
  if (!URL.canParse(address)) return address;
  const { origin, pathname } = new URL(address);
  return origin + pathname.replace(/\/+$/, '');
}

/** Encrypted on its way, or never leaving this machine. */
export function isPrivate(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname } = new URL(address);
  return protocol === 'https:' || ['localhost', '127.0.0.1', '[::1]'].includes(hostname);
}

/** True when `address` belongs to what lives at `base`: the same origin, and a path under its path. */
export function liesUnder(address: string, base: string): boolean {
  if (!URL.canParse(address, window.location.href) || !URL.canParse(base)) return false;
  const inner = new URL(address, window.location.href);
  const outer = new URL(base);
  const folder = outer.pathname.replace(/\/*$/, '/');
  return inner.origin === outer.origin && `${inner.pathname}/`.startsWith(folder);
}

export interface ScannedAddress {
  protocol: string;
  hostname: string;
  port: string;
  pathname: string;
  search: string;
  hash: string;
  params: Record<string, string>;
}

export function parseUrl(text: string): ScannedAddress | undefined {
  if (!URL.canParse(text)) return undefined;
  const { protocol, hostname, port, pathname, search, hash, searchParams } = new URL(text);
  return {
    protocol,
    hostname,
    port,
    pathname,
    search,
    hash,
    params: Object.fromEntries(searchParams),
  };
}
