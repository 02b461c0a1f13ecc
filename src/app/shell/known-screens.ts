import type { Routes } from '@angular/router';
import { pathOf } from '../core/addresses';
import { signedInArea } from './guards';

/** Whether the signed-in area has a screen at an address, without going there. */
export async function hasScreen(address: string): Promise<boolean> {
  const [area, ...segments] = pathOf(address).split('/').filter(Boolean);
  return area === 'admin' && leadsSomewhere((await signedInArea()).default, segments);
}

async function leadsSomewhere(routes: Routes, segments: string[]): Promise<boolean> {
  for (const route of routes) {
    if (route.path === '**') return true;
    const names = (route.path ?? '').split('/').filter(Boolean);
    const fits = names.every((name, index) =>
      name.startsWith(':') ? segments[index] : name === segments[index],
    );
    if (!fits) continue;
    const rest = segments.slice(names.length);
    const isScreen = route.component ?? route.loadComponent ?? route.redirectTo;
    if (isScreen && !rest.length) return true;
    const area = (await route.loadChildren?.()) as { default: Routes } | undefined;
    if (await leadsSomewhere(route.children ?? area?.default ?? [], rest)) return true;
  }
  return false;
}
