/*
 * Shows six notification switches for this device and sends them to the back end when one is
 * moved. At the start the device id is read, then the stored values; after that, changes of the
 * form queue up as writes. A write first makes up for a read that hasn't succeeded, and is dropped
 * if that fails too. Whether a control is still pristine decides between the stored value and the
 * user's.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { concatMap, firstValueFrom } from 'rxjs';
import { TextPipe, type TextKey } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import { isOn } from '../../core/values';
import { Device } from '../../phone/device';
import { tick } from '../../records/fields/controls';
import { isAccepted } from '../../records/api/requests';
import { TavLoaderComponent } from '../../records/pieces/tav-loader.component';
import { type NotificationPreferences, SettingApiService } from './setting-api.service';
import { SettingsHeader } from './settings-header';

/**
 * A key names the form control as well as the field in the back end's answer, so it must be the
 * same in both and in formGroup.
 */
const SWITCHES: { key: keyof NotificationPreferences; label: TextKey }[] = [
  { key: 'ticket_notification', label: 'ticket_notifications' },
  { key: 'invoice_notification', label: 'invoice_notifications' },
  { key: 'task_notification', label: 'task_notifications' },
  { key: 'lead_notification', label: 'lead_notifications' },
  { key: 'proposal_notification', label: 'proposal_notifications' },
  { key: 'project_notification', label: 'project_notifications' },
];

@Component({
  selector: 'app-notification',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    IonItem,
    IonToggle,
    ReactiveFormsModule,
    SettingsHeader,
    TavLoaderComponent,
    TextPipe,
  ],
  template: `
    <app-settings-header title="notifications_setting" />
    <ion-content>
      <form class="plain-rows" [formGroup]="formGroup">
        @for (row of switches; track row.key) {
          <ion-item class="plain-row">
            <ion-toggle mode="ios" [formControlName]="row.key">
              {{ row.label | text }}
            </ion-toggle>
          </ion-item>
        }
      </form>
      <app-tav-loader [isLoading]="isLoading()" />
    </ion-content>
  `,
})
export class NotificationPage {
  private readonly api = inject(SettingApiService);
  private readonly device = inject(Device);
  private readonly toasts = inject(TavToastService);

  protected readonly switches = SWITCHES;
  protected readonly isLoading = signal(false);
  /**
   * A switch for which the back end has no stored value keeps this starting value, on.
   */
  protected readonly formGroup = new FormGroup({
    ticket_notification: tick(true),
    invoice_notification: tick(true),
    task_notification: tick(true),
    lead_notification: tick(true),
    proposal_notification: tick(true),
    project_notification: tick(true),
  });

  private device_id = '';
  /** Writing sends all six, so nothing is written before what is there has been read. */
  private isRead = false;

  /**
   * takeUntilDestroyed stands before concatMap on purpose: it ends the source but lets the queued
   * writes run on. Behind it, leaving the page would cut them off.
   */
  constructor() {
    // One after the other, or a slow line could bring the last one first. Who leaves has all of them written.
    this.formGroup.valueChanges
      .pipe(
        takeUntilDestroyed(),
        concatMap(() => this.updateSetting()),
      )
      .subscribe();
  }

  /**
   * The id must be there first, since the request for the stored values names the device by it.
   */
  async ngOnInit(): Promise<void> {
    this.device_id = await this.device.id();
    await this.getNotifications();
  }

  private async updateSetting(): Promise<void> {
    if (!this.isRead) await this.getNotifications();
    // Sending now would replace unknown stored values with the starting ones. The moved switch
    // stays dirty, so a later read doesn't undo it.
    if (!this.isRead) return;
    // Whoever leaves now loses nothing.
    this.formGroup.markAsPristine();
    try {
      // The form is read when the write's turn comes, not when the switch was moved: if two more
      // switches are moved during a first write, the second write already carries both.
      const update = this.api.update('notification', this.device_id, this.formGroup.getRawValue());
      const answer = await firstValueFrom(update);
      // An answer can arrive and still be a refusal, so it is checked apart from the failures
      // caught below.
      if (!isAccepted(answer)) this.toasts.show(answer?.message ?? '', 'danger');
    } catch {
      // The service has told the user; the switch stays where they put it.
    }
  }

  private async getNotifications(): Promise<void> {
    this.isLoading.set(true);
    try {
      const answer = await firstValueFrom(this.api.get('notification', this.device_id));
      // Of a new phone the back end knows nothing yet.
      const preferences = answer?.data ?? {};
      for (const { key } of SWITCHES) {
        const control = this.formGroup.controls[key];
        const stored = preferences[key];
        // What the user has switched meanwhile is newer.
        if (stored !== undefined && control.pristine) {
          // Without emitEvent: false, each value filled in would count as a change and queue a
          // write of what has just been read.
          control.setValue(isOn(stored), { emitEvent: false });
        }
      }
      // Set after the values are in the form, so a waiting write sends them complete. An answer
      // without data counts as read too, so a new phone can be written.
      this.isRead = true;
    } catch {
      // The service has told the user.
    } finally {
      this.isLoading.set(false);
    }
  }
}
