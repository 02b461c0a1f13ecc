import { Injectable } from '@angular/core';
import { Device as DevicePlugin, type DeviceInfo } from '@capacitor/device';

@Injectable({ providedIn: 'root' })
export class Device {
  async id(): Promise<string> {
    return (await DevicePlugin.getId()).identifier;
  }

  info(): Promise<DeviceInfo> {
    return DevicePlugin.getInfo();
  }
}
