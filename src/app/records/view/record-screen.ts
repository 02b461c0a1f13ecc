import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChildren,
  Directive,
  inject,
  input,
  model,
  TemplateRef,
  type Type,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { SettingsHelper } from '../../core/settings-helper';
import { EmptyComponent } from '../pieces/empty.component';
import { type ListTab, ListTabComponent } from './list-tab';
import type { OpenedRecord } from './opened-record';
import { RecordHeader } from '../pieces/record-header';
import type { Screens } from '../screens';
import { type Tab, TabStrip } from '../pieces/tab-strip';
import { TavLoaderComponent } from '../pieces/tav-loader.component';

/** Marks what a tab shows that is no list: `<ng-template appTab="profile">`. */
@Directive({ selector: 'ng-template[appTab]' })
export class TabContent {
  readonly appTab = input.required<string>();
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
}

/** A tab with a content of its own, which stands in the screen's tags. */
export interface OwnTab extends Tab {
  if?: () => boolean;
  /** Draws the tab in place of tags of the screen. It is made anew each time the tab is opened. */
  component?: Type<unknown>;
  inputs?: Record<string, unknown>;
}

export type RecordTab = OwnTab | ListTab;

const listIn = (tab: RecordTab | undefined) => (tab && 'list' in tab ? tab : undefined);

/** The screen of a record: its header with the tools of the open list, its tabs, and what each of them shows. */
@Component({
  selector: 'app-record-screen',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListTabComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    RecordHeader,
    TabStrip,
    TavLoaderComponent,
  ],
  // The kit slides pages in: it has to take this for the page itself.
  host: { class: 'ion-page' },
  template: `
    <app-record-header [title]="title()" [list]="tools()" (back)="leave()">
      @if (shownTabs().length > 1) {
        <app-tab-strip
          [tabs]="shownTabs()"
          [selected]="open()?.value ?? ''"
          (selectedChange)="selected.set($event)"
        />
      }
    </app-record-header>
    @if (template(); as template) {
      <ion-content>
        <ion-refresher slot="fixed" (ionRefresh)="refresh($event)">
          <ion-refresher-content />
        </ion-refresher>
        @if (opened().isMissing()) {
          <app-empty />
        } @else {
          <div class="record"><ng-container [ngTemplateOutlet]="template" /></div>
        }
        <app-tav-loader [isLoading]="opened().isLoading()" />
      </ion-content>
    }
    @if (component(); as tab) {
      <ng-container [ngComponentOutlet]="tab.component!" [ngComponentOutletInputs]="tab.inputs" />
    }
    @for (tab of openList(); track tab.value) {
      <app-list-tab [tab]="tab" [opened]="opened()" />
    }
  `,
})
export class RecordScreen<T extends object> {
  readonly title = input.required<string>();
  readonly opened = input.required<OpenedRecord<T>>();
  readonly screens = input.required<Screens<T>>();
  readonly tabs = input.required<readonly RecordTab[]>();
  /** The value of the open tab: the first one, unless the screen says otherwise. */
  readonly selected = model('');
  /** Where the way back leads, if not to the list of the kind. */
  readonly back = input<() => unknown>();
  private readonly contents = contentChildren(TabContent);

  protected readonly shownTabs = computed(() => this.tabs().filter((tab) => tab.if?.() ?? true));
  protected readonly open = computed(() => {
    const tabs = this.shownTabs();
    return tabs.find(({ value }) => value === this.selected()) ?? tabs[0];
  });
  /** One or none, in a list so that each tab is drawn anew. */
  protected readonly openList = computed(() => [listIn(this.open()) ?? []].flat());
  protected readonly tools = computed(() => {
    const [tab] = this.openList();
    return tab && !tab.isPlain ? tab.list : undefined;
  });
  protected readonly template = computed(
    () => this.contents().find((content) => content.appTab() === this.open()?.value)?.template,
  );

  protected readonly component = computed(() => {
    const tab = this.open();
    return tab && 'component' in tab && tab.component ? tab : undefined;
  });

  constructor() {
    // Dates and amounts are written as the CRM does it.
    void inject(SettingsHelper).settled();
  }

  protected leave(): void {
    const back = this.back();
    if (back) back();
    else void this.screens().close();
  }

  protected async refresh({ target }: { target: { complete(): void } | null }): Promise<void> {
    await this.opened().load();
    target?.complete();
  }
}
