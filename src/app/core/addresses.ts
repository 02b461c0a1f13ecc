/** The address without its query and fragment, which hold what users typed. */
export const pathOf = (address: string): string => address.split(/[?#]/, 1)[0] ?? '';

export const isAbsolute = (address: string): boolean => /^(https?:)?\/\//i.test(address);

/** Nothing where it is none. Older phones can't ask `URL.canParse`. */
function urlOf(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}

/** A link that calls or writes to somebody. These signs would end the number or address in it, or turn into others. */
export const linkTo = (scheme: 'tel' | 'mailto', whom: string): string =>
  `${scheme}:${whom.replace(/[%?#&]/g, encodeURIComponent)}`;

export const isWebAddress = (text: string): boolean => /^https?:\/\//i.test(text) && !!urlOf(text);

export const originOf = (address: string): string => urlOf(address)?.origin ?? '';

/** An address without what doesn't tell it from others: letter case of the host, a slash at the end. */
export function addressOf(address: string): string {
  const url = urlOf(address);
  return url ? url.origin + url.pathname.replace(/\/+$/, '') : address;
}

/** Encrypted on its way, or never leaving this machine. */
export function isPrivate(address: string): boolean {
  const url = urlOf(address);
  if (!url) return false;
  return url.protocol === 'https:' || ['localhost', '127.0.0.1', '[::1]'].includes(url.hostname);
}

/** True when `address` belongs to what lives at `base`: the same origin, and a path under its path. */
export function liesUnder(address: string, base: string): boolean {
  const inner = urlOf(address, window.location.href);
  const outer = urlOf(base);
  if (!inner || !outer) return false;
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
  const url = urlOf(text);
  if (!url) return undefined;
  const { protocol, hostname, port, pathname, search, hash, searchParams } = url;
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
