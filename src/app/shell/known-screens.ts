/*
 * Finds which route of the signed-in area an address would lead to, by walking the route tables
 * itself and loading nested ones on the way, without navigating.
 */
import type { Route, Routes } from '@angular/router';
import { pathOf } from '../core/addresses';
import type { LateScreen } from '../records/kind';
import { signedInArea } from './guards';

export interface KnownScreen {
  /** Where it is that of a record, which can open over another screen as well. */
  record?: { screen: LateScreen; id: string };
}

/** The screen that the signed-in area has at an address, without going there. */
export async function screenAt(address: string): Promise<KnownScreen | undefined> {
  const [area, ...segments] = pathOf(address).split('/').filter(Boolean);
  const route = area === 'admin' && (await routeTo((await signedInArea()).default, segments));
  if (!route) return undefined;
  // An empty object still means that a screen was found, unlike undefined.
  if (route.path !== 'view/:id') return {};
  // For `/admin/x/view/7` the segments are x, view and 7, so the id is "7", a string.
  return { record: { screen: route.loadComponent as LateScreen, id: segments.at(-1)! } };
}

async function routeTo(routes: Routes, segments: string[]): Promise<Route | undefined> {
  for (const route of routes) {
    // Takes whatever is left, so routes listed after it are never tried.
    if (route.path === '**') return route;
    const names = (route.path ?? '').split('/').filter(Boolean);
    const fits = names.every((name, index) =>
      name.startsWith(':') ? segments[index] : name === segments[index],
    );
    if (!fits) continue;
    const rest = segments.slice(names.length);
    const isScreen = route.component ?? route.loadComponent ?? route.redirectTo;
    if (isScreen && !rest.length) return route;
    const area = (await route.loadChildren?.()) as { default: Routes } | undefined;
    const found = await routeTo(route.children ?? area?.default ?? [], rest);
    // A dead end below one route leads on to its next sibling.
    if (found) return found;
  }
  return undefined;
}
