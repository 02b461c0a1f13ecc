import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TextPipe, Texts } from '../../core/texts';

/** Asks half a second after the last key. One that the user has opened takes the focus. */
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
        [value]="text()"
        (ionInput)="searched.emit($event.detail.value ?? '')"
      />
    </ion-toolbar>
  `,
})
export class SearchBar {
  private readonly texts = inject(Texts);

  /** What is being searched for already. */
  readonly text = input('');
  readonly takesFocus = input(true);
  readonly searched = output<string>();
  private readonly bar = viewChild.required<string, ElementRef<HTMLIonSearchbarElement>>('bar', {
    read: ElementRef,
  });

  async ngAfterViewInit(): Promise<void> {
    const bar = this.bar().nativeElement;
    const field = await bar.getInputElement();
    // The kit calls both by English names.
    field.ariaLabel = this.texts.of('kb_search');
    bar.querySelector('.searchbar-clear-button')!.ariaLabel = this.texts.of('reset');
    if (this.takesFocus()) field.focus();
  }

  focus(): void {
    void this.bar().nativeElement.setFocus();
  }
}
