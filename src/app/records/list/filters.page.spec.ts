/*
 * Checks that choices from an observable reach the template, although the page subscribes to them
 * while it computes a signal.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { of } from 'rxjs';
import { requestProviders } from '../../../testing/requests';
import { FiltersPage } from './filters.page';

it('offers what it has to ask for, in development as well', () => {
  // The short template reads just `offered()`, so no field component has to be set up.
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: ModalController, useValue: {} }],
  }).overrideComponent(FiltersPage, {
    set: {
      imports: [],
      template: '@for (field of shown(); track field) {{{ field.offered()![0].text }}}',
    },
  });
  const sheet = TestBed.createComponent(FiltersPage);
  const choices = () => of([{ value: '1', text: 'Maren' }]);
  sheet.componentRef.setInput('fields', [{ name: 'assigned', label: 'assigned', choices }]);
  sheet.detectChanges();
  // `of` answers at once, so one round of change detection is enough.
  expect((sheet.nativeElement as HTMLElement).textContent).toBe('Maren');
});
