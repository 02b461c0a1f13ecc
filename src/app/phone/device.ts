import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Device as DevicePlugin, type DeviceInfo } from '@capacitor/device';

@Injectable({ providedIn: 'root' })
export class Device {
  /** For a browser that can't keep one: nobody could sign out there. */
  private readonly unkept = `browser-${Math.random().toString(36).slice(2)}`;

  async id(): Promise<string> {
    try {
      return (await DevicePlugin.getId()).identifier;
    } catch (error) {
      if (Capacitor.isNativePlatform()) throw error;
      return this.unkept;
    }
  }

  info(): Promise<DeviceInfo> {
    return DevicePlugin.getInfo();
  }
}
