/*
 * Wraps Ionic's search bar and emits the typed text through one output. The debounce sits on the
 * bar itself, so parents get settled text and needn't delay it again; a cleared bar emits an empty
 * string.
 */
import { ChangeDetectionStrategy, Component, ElementRef, output, viewChild } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TextPipe } from '../core/texts';

/** Asks half a second after the last key. It takes the focus when it opens. */
@Component({
  selector: 'app-search-bar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSearchbar, IonToolbar, TextPipe],
  template: `
    <ion-toolbar class="search">
      <ion-searchbar
        #bar
        mode="ios"
        [placeholder]="'kb_search' | text"
        [debounce]="500"
        (ionInput)="searched.emit($event.detail.value ?? '')"
      />
    </ion-toolbar>
  `,
})
export class SearchBar {
  readonly searched = output<string>();
  private readonly bar = viewChild.required<string, ElementRef<HTMLIonSearchbarElement>>('bar', {
    read: ElementRef,
  });

  /**
   * The required view query can be read only once the view exists, so focusing waits for this
   * hook.
   */
  async ngAfterViewInit(): Promise<void> {
    await this.bar().nativeElement.setFocus();
  }
}
