/*
 * Checks that leaving the intro wipes secrets stored before it, with a phone in memory and a fake
 * navigation.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { PhoneInMemory } from '../../testing/phone-fakes';
import { Phone } from '../phone/phone';
import { SecretStore } from '../phone/secret-store';
import { IntroPage } from './intro.page';

it('starts a newly installed app without the sign-ins that the phone has kept', async () => {
  const navigateRoot = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...new PhoneInMemory().providers,
      { provide: Phone, useValue: { isPhoneApp: true, isAndroid: false } },
      { provide: NavController, useValue: { navigateRoot } },
    ],
  });
  // Stored before the page exists, as a leftover would be.
  const secrets = TestBed.inject(SecretStore);
  await secrets.set('north', 'old token');
  const page = TestBed.createComponent(IntroPage);
  (page.nativeElement as HTMLElement).querySelector('ion-button')!.click();
  // The page navigates last, so once this call is seen the clearing is over and the store can be
  // read.
  await vi.waitFor(() => expect(navigateRoot).toHaveBeenCalled());
  expect(await secrets.get('north')).toBeNull();
});
