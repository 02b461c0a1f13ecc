/*
 * Puts a number on the app's icon and asks for leave to do so, where badges are supported.
 */
import { Injectable } from '@angular/core';
import { Badge } from '@capawesome/capacitor-badge';

/** The number on the app's icon. */
@Injectable({ providedIn: 'root' })
export class IconBadge {
  async askPermission(): Promise<void> {
    if (!(await Badge.isSupported()).isSupported) return;
    const { display } = await Badge.checkPermissions();
    // Asks while nothing is decided; a granted or denied permission is left alone.
    if (display.startsWith('prompt')) await Badge.requestPermissions();
  }

  set(count: number): Promise<void> {
    return Badge.set({ count });
  }
}
