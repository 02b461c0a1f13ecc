/*
 * Runs the session, the list of connections, the sign-ins and the request layer together, on a
 * phone kept in memory and with a server that the tests answer by hand. A test sets up
 * installations and stored sign-ins, starts the session or sends a request, and then decides when
 * and how the server replies. What counts is where a request goes, whether it is signed, and what
 * an answer does to the sign-in, above all when it comes late. Requests leave only after several
 * asynchronous reads, so a test has to let those finish before it looks for one at the server.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { EmptyError, firstValueFrom } from 'rxjs';
import { PhoneInMemory } from '../../testing/phone-fakes';
import { AuthenticationService } from './authentication.service';
import { Connections } from './connections';
import { SharedService } from './events';
import { requestLayer } from './interceptor';
import { LanguageService } from './language.service';
import { SignIns } from './sign-ins';
import { TavToastService } from './toast.service';

/**
 * NORTH sits at the root of its host and SOUTH under a path. The variants below share NORTH's
 * identifier, so that alone can't tell whose sign-in a stored record is.
 */
const NORTH = { url: 'https://north.test', identifier: 'north', domain: 'north.test' };
const SOUTH = { url: 'https://south.test/crm', identifier: 'south', domain: 'south.test' };

/** Another company on the same machine, which reports the same. */
const NORTH_TOO = { ...NORTH, url: `${NORTH.url}/other` };
/** The same company, as it is reached from its office. */
const OFFICE = { ...NORTH, url: 'https://office.test' };

/**
 * Without an origin the field is missing from the stored text altogether, as JSON.stringify leaves
 * out what is undefined. Whatever is given as data is added to staff id 1 or replaces it.
 */
const record = (name: string, origin?: string, data = {}) =>
  JSON.stringify({
    token: `${name}-token`,
    key: `${name}-key`,
    data: { staffid: 1, ...data },
    origin,
  });

describe('the session and its requests', () => {
  let phone: PhoneInMemory;
  let server: HttpTestingController;
  let http: HttpClient;
  let toast: ReturnType<typeof vi.fn>;
  let goTo: ReturnType<typeof vi.fn>;

  beforeEach(() => {
    phone = new PhoneInMemory();
    toast = vi.fn();
    goTo = vi.fn(async () => true);
    // No translations are loaded, so a failure arrives as the key of its text, such as
    // "request_failed_server", and that is what the tests compare.
    TestBed.configureTestingModule({
      providers: [
        ...phone.providers,
        provideHttpClient(withInterceptors([requestLayer])),
        provideHttpClientTesting(),
        provideTranslateService(),
        { provide: TavToastService, useValue: { show: toast } },
        { provide: LanguageService, useValue: { ready: Promise.resolve() } },
        { provide: NavController, useValue: { navigateRoot: goTo } },
      ],
    });
    server = TestBed.inject(HttpTestingController);
    http = TestBed.inject(HttpClient);
    // Nothing has read the phone yet: the request layer asks for its services when the first
    // request comes. A test can therefore still replace the list or a sign-in, as long as it does
    // so before startSession or ask.
    connect(NORTH);
    phone.preferences.set('north orvanecrm-auth-token', record('north', NORTH.url));
    // The origin names the host without SOUTH's path "/crm". The record has to be accepted there
    // all the same, and tests that switch to SOUTH rely on it.
    phone.preferences.set('south orvanecrm-auth-token', record('south', 'https://south.test'));
  });

  // Replaces the whole list in the store, behind the back of the services, as another tab would.
  // The active one is put last: connect(NORTH, SOUTH) stores SOUTH with false, then NORTH with
  // true. So it is the flag that has to decide, not the place.
  const connect = (active: object, ...others: object[]) =>
    phone.stored.set('base_url-key', [
      ...others.map((other) => ({ ...other, active: false })),
      { ...active, active: true },
    ]);

  /** Lets the reads of list, network and sign-in come to an end. */
  const settle = () => new Promise((done) => setTimeout(done));

  /** Wrapped, so that waiting for the request to leave does not wait for its answer. */
  const ask = async (url: string) => {
    // Success and failure both become a value, so a failure that a test doesn't look at is no
    // unhandled rejection. A request that ends without an answer shows as a failure with an
    // EmptyError.
    const answer = firstValueFrom(http.get(url)).then(
      (value) => ({ value }),
      (failure: unknown) => ({ failure }),
    );
    // The request layer waits for session, network and sign-in before it passes a request on.
    // Without this pause expectOne would find nothing.
    await settle();
    return { answer };
  };

  // Listens before anything has loaded, so the flags begin with null, which stands for undecided,
  // and the last one is the present state. The request for the staff member's data is left open: a
  // test answers it through staffRefresh, or leaves it unanswered on purpose.
  const startSession = async () => {
    const session = TestBed.inject(AuthenticationService);
    const flags: (boolean | null)[] = [];
    session.isAuthenticated.subscribe((flag) => flags.push(flag));
    await settle();
    return { session, flags };
  };

  // Fails unless exactly one such request is waiting, and takes it out of the waiting ones. A
  // second call therefore needs a second request, for instance after another loadAuthData.
  const staffRefresh = (base = NORTH.url) => server.expectOne(`${base}/vandrix/v2/staffs/1`);

  it('signs only what goes to the active installation', async () => {
    await startSession();
    staffRefresh().flush({ staffid: 1 });
    // A relative address arrives with the installation's own in front, which is why the two may
    // differ.
    const sent = async (url: string, arrives = url) => {
      await ask(url);
      const { request } = server.expectOne(arrives);
      return request.headers.get('Authorization');
    };
    // The encoded "//http" in the search must not make the address pass for an absolute one.
    const list = '/vandrix/v1/customers/search?search=%2F%2Fhttp';
    expect(await sent(list, NORTH.url + list)).toBe('north-token');
    expect(await sent('https://north.test/vandrix/v1/x')).toBe('north-token');
    // This one begins with the same characters as NORTH's address, but its host is another.
    // Comparing the beginnings as mere text would hand it the token.
    expect(await sent('https://north.test.other.net/vandrix/v1/x')).toBeNull();
    expect(await sent('https://maker.test/settings/notification/1')).toBeNull();
    // Signing out goes without a token even at the active installation, because its path is on the
    // list of unsigned requests.
    expect(await sent('https://north.test/vandrix/v1/login/logout/1/phone')).toBeNull();
  });

  it('refuses to send while offline', async () => {
    phone.connected = false;
    const { answer } = await ask('/vandrix/v1/x');
    expect(await answer).toEqual({ failure: 'no_internet_connection' });
  });

  // 502 has no text of its own and gets the general one. A 404 ends a sign-in only with the
  // message "Token Not Valid", so "Gone" leaves it in place. The session isn't started here: the
  // request itself brings it to life.
  it.each([
    [500, {}, 'request_failed_server'],
    [502, {}, 'request_failed_unknown'],
    [404, { message: 'Gone' }, 'request_failed_not_found'],
  ])('turns HTTP %s into a text and keeps the sign-in', async (status, body, text) => {
    const { answer } = await ask('/vandrix/v1/x');
    server.expectOne(`${NORTH.url}/vandrix/v1/x`).flush(body, { status, statusText: 'No' });
    expect(await answer).toEqual({ failure: text });
    expect(phone.preferences.has('north orvanecrm-auth-token')).toBe(true);
  });

  // With 401 the server's message is shown as a toast and is also what the caller gets. A refused
  // token reaches the caller without a toast, hence 1 and 0.
  it.each([
    [401, 'Expired', 1],
    [404, 'Token Not Valid', 0],
  ])('signs out when the server answers %s %s', async (status, message, toasts) => {
    const { flags } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    const { answer } = await ask('/vandrix/v1/x');
    server.expectOne(`${NORTH.url}/vandrix/v1/x`).flush({ message }, { status, statusText: 'No' });
    expect(await answer).toEqual({ failure: message });
    // The request layer doesn't wait for the sign-in to be dropped, so the caller has its failure
    // before the record is gone and the screen has changed.
    await settle();
    expect(phone.preferences.has('north orvanecrm-auth-token')).toBe(false);
    expect(flags.at(-1)).toBe(false);
    expect(goTo).toHaveBeenCalledWith('/login', { replaceUrl: true });
    expect(toast).toHaveBeenCalledTimes(toasts);
  });

  // The body of the failure becomes the answer and is then read like any other. Its "status" stays
  // false, since that name is among those answered with yes or no; under another name false would
  // turn into null.
  it('takes it for an answer that there are no rows, also when that comes as a failure', async () => {
    const refusal = { status: false, message: 'No data were found' };
    const { answer } = await ask('/vandrix/v1/x');
    const failure = { status: 404, statusText: 'No' };
    server.expectOne(`${NORTH.url}/vandrix/v1/x`).flush(refusal, failure);
    expect(await answer).toEqual({ value: refusal });
  });

  // Keys that are whole numbers come first in an object, so the last key tells whether all are
  // numbers: 0 and 3 make a list, while 2 followed by "name" stays an object, and so does an empty
  // one. In the last case "&lt;" is kept, as reading it would create markup, but "&#38;" becomes
  // "&".
  it.each([
    [{ 0: 'a', 3: 'b' }, ['a', 'b']],
    [[{ id: 7, files: { 1: { id: 2 } } }], [{ id: 7, files: [{ id: 2 }] }]],
    [
      { 2: 'two', name: 'x', none: null, empty: {} },
      { 2: 'two', name: 'x', none: null, empty: {} },
    ],
    [
      [{ duedate: '0000-00-00', lastreply: '0000-00-00 00:00:00' }],
      [{ duedate: null, lastreply: null }],
    ],
    [
      { status: false, is_public: false, items: false, client: { adminnote: false } },
      { status: false, is_public: false, items: null, client: { adminnote: null } },
    ],
    [
      [
        'Smith &amp; Sons&#039; &quot;Caf&eacute;&quot;',
        'R&D',
        '1 &lt; 2 &#38; 3',
        '<p>A &amp; B</p>',
      ],
      ['Smith & Sons\' "Café"', 'R&D', '1 &lt; 2 & 3', '<p>A &amp; B</p>'],
    ],
  ])('reads %j as it is meant', async (sent, read) => {
    const { answer } = await ask('/vandrix/v1/x');
    server.expectOne(`${NORTH.url}/vandrix/v1/x`).flush(sent);
    expect(await answer).toEqual({ value: read });
  });

  // When a file was asked for, the refusal arrives as a Blob too. Its text has to be read first,
  // which takes a moment, so the test waits for the failure instead of expecting it at once.
  it('hears that a sign-in is over when it asks for a file', async () => {
    await startSession();
    staffRefresh().flush({ staffid: 1 });
    const failed = vi.fn();
    http.get('/vandrix/v1/file', { responseType: 'blob' }).subscribe({ error: failed });
    await settle();
    server
      .expectOne(`${NORTH.url}/vandrix/v1/file`)
      .flush(new Blob(['{"message":"Token Not Valid"}']), { status: 404, statusText: 'No' });
    await vi.waitFor(() => expect(failed).toHaveBeenCalledWith('Token Not Valid'));
    await settle();
    expect(goTo).toHaveBeenCalledWith('/login', { replaceUrl: true });
  });

  // The same message counts as an empty list where JSON was asked for. Here it would hand the
  // caller a refusal in place of a file, so it stays a 404.
  it('takes nothing for a file that is none', async () => {
    const outcome = vi.fn();
    // Both outcomes go to one spy. A single call with the failure thus also proves that no value
    // was handed over before it.
    const heard = { next: outcome, error: (text: string) => outcome({ failure: text }) };
    http.get('/vandrix/v1/file', { responseType: 'blob' }).subscribe(heard);
    await settle();
    server
      .expectOne(`${NORTH.url}/vandrix/v1/file`)
      .flush(new Blob(['{"message":"No data were found"}']), { status: 404, statusText: 'No' });
    await vi.waitFor(() => expect(outcome).toHaveBeenCalled());
    expect(outcome.mock.calls).toEqual([[{ failure: 'request_failed_not_found' }]]);
  });

  it('keeps a sign-in that is newer than the rejected one', async () => {
    const { flags } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    await ask('/vandrix/v1/x');
    // Somebody signs in anew while a request with the old token is still on its way. The 401 that
    // follows is about the old record and must not remove this one.
    phone.preferences.set('north orvanecrm-auth-token', record('fresh', NORTH.url));
    server
      .expectOne(`${NORTH.url}/vandrix/v1/x`)
      .flush({ message: 'Expired' }, { status: 401, statusText: 'No' });
    await settle();
    expect(phone.preferences.get('north orvanecrm-auth-token')).toContain('fresh-token');
    expect(flags.at(-1)).toBe(true);
  });

  // The message and the status would each end the sign-in if they came from the active
  // installation. From elsewhere they are just a failed request, and the caller is the only one to
  // hear of it.
  it('never signs out for what another host answers', async () => {
    const { flags } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    await ask('https://maker.test/settings/notification/1');
    server
      .expectOne('https://maker.test/settings/notification/1')
      .flush({ message: 'Token Not Valid' }, { status: 401, statusText: 'No' });
    await settle();
    expect(flags.at(-1)).toBe(true);
    expect(toast).not.toHaveBeenCalled();
  });

  // The active installation reports the identifier "north", under which a sign-in is stored, but
  // the record names NORTH's address as its origin. So it starts signed out, and the record stays
  // where it is for the installation that it belongs to.
  it('gives no token to another host that reports a known identifier', async () => {
    connect({ ...NORTH, url: 'https://evil.test' }, NORTH);
    const { flags } = await startSession();
    expect(flags.at(-1)).toBe(false);
    await ask('/vandrix/v1/x');
    const { request } = server.expectOne('https://evil.test/vandrix/v1/x');
    expect(request.headers.has('Authorization')).toBe(false);
    expect(phone.preferences.has('north orvanecrm-auth-token')).toBe(true);
  });

  // Here even the host is the same and only the path differs, so neither identifier nor host is
  // enough to hand over the token.
  it('gives no token to another installation on the same host', async () => {
    connect(NORTH, NORTH_TOO);
    const { session } = await startSession();
    await session.switchAccount(NORTH_TOO);
    await ask('/vandrix/v1/x');
    const { request } = server.expectOne(`${NORTH_TOO.url}/vandrix/v1/x`);
    expect(request.headers.has('Authorization')).toBe(false);
  });

  const photo = { profile_image: `${NORTH.url}/uploads/1.png` };
  it.each([
    ['the only one on its host', NORTH, OFFICE, record('north', NORTH.url), 'north-token'],
    ['none of two that it could come from', NORTH, OFFICE, record('north'), undefined],
    ['the one that its photo comes from', NORTH, OFFICE, record('north', '', photo), 'north-token'],
    ['no other than that', OFFICE, NORTH, record('north', '', photo), undefined],
    ['none of two on its host', NORTH, NORTH_TOO, record('north', NORTH.url), undefined],
  ])('leaves a sign-in of an earlier version to %s', async (_, active, other, stored, token) => {
    phone.preferences.set('north orvanecrm-auth-token', stored);
    connect(active, other);
    const { session } = await startSession();
    expect(session.auth?.token).toBe(token);
  });

  describe('at a company that is connected under two addresses', () => {
    // Reads BASE_URL when the answer is given, so it serves whichever installation is active.
    // Nothing may switch while it runs.
    const signIn = async (session: AuthenticationService, token: string) => {
      const entered = firstValueFrom(session.login(new FormData()));
      await settle();
      const result = { token, key: 'key', data: { staffid: 1 } };
      server.expectOne(`${session.BASE_URL}/vandrix/v1/login/auth`).flush({ result });
      await entered;
    };

    it('keeps the sign-in that an earlier version had at the second', async () => {
      // Stored under the identifier that both share, but with OFFICE as its issuer. NORTH must not
      // use it, and signing in at NORTH must not overwrite it.
      const issued = { ...JSON.parse(record('office')), issuer: OFFICE.url };
      phone.preferences.set('north orvanecrm-auth-token', JSON.stringify(issued));
      connect(NORTH, OFFICE);
      const { session, flags } = await startSession();
      expect(flags.at(-1)).toBe(false);
      await signIn(session, 'north-token');
      await session.switchAccount(OFFICE);
      expect(session.auth?.token).toBe('office-token');
    });

    // NORTH already has "north-token" in the store, and OFFICE now gets the same one. After
    // leaving OFFICE, NORTH's answers have to come through still: the request layer drops those of
    // a sign-in that is over, and comparing tokens alone would silence NORTH as well.
    it('signs out of one, though both have the same token', async () => {
      connect(OFFICE, NORTH);
      const { session } = await startSession();
      await signIn(session, 'north-token');
      const left = firstValueFrom(session.logout());
      await settle();
      server.expectOne(`${OFFICE.url}/vandrix/v1/login/logout/1/phone-1`).flush(null);
      expect(await left).toBe(true);
      await session.switchAccount(NORTH);
      expect(session.auth?.token).toBe('north-token');
      const { answer } = await ask('/vandrix/v1/x');
      server.expectOne(`${NORTH.url}/vandrix/v1/x`).flush(['here']);
      expect(await answer).toEqual({ value: ['here'] });
      // Going back to OFFICE must not find NORTH's sign-in in place of the one that was given up.
      await session.switchAccount(OFFICE);
      expect(session.auth).toBeUndefined();
    });
  });

  it('trusts the stored sign-in after a moment of silence, and still hears the late answer', async () => {
    // Just these two are faked. With them settle would hang, as its own setTimeout wouldn't fire,
    // so startSession can't be used and its steps are written out here.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      const session = TestBed.inject(AuthenticationService);
      const flags: (boolean | null)[] = [];
      session.isAuthenticated.subscribe((flag) => flags.push(flag));
      await vi.advanceTimersByTimeAsync(0);
      const refresh = staffRefresh();
      // The session waits 200 milliseconds for the server: after 199 it is still undecided, and
      // one more makes it signed in on the strength of the stored record.
      await vi.advanceTimersByTimeAsync(199);
      expect(flags).toEqual([null]);
      await vi.advanceTimersByTimeAsync(1);
      expect(flags).toEqual([null, true]);
      expect(toast).not.toHaveBeenCalled();
      // The late answer still updates the person's data. It brings no second flag, which would
      // tell listeners of a sign-in that they know of already.
      refresh.flush({ staffid: 1, firstname: 'Ann' });
      expect(session.auth?.data.firstname).toBe('Ann');
      expect(flags).toEqual([null, true]);
    } finally {
      // Must happen even when an expectation fails, or settle would hang in the tests that follow.
      vi.useRealTimers();
    }
  });

  it('lets the last of two loads decide', async () => {
    connect(NORTH, SOUTH);
    const { session, flags } = await startSession();
    // Held back until SOUTH has loaded. Its refusal then belongs to a load that has been
    // overtaken, and may neither sign out at SOUTH nor remove NORTH's record.
    const slow = staffRefresh();
    await session.switchAccount(SOUTH);
    await settle();
    staffRefresh(SOUTH.url).flush({ staffid: 1, firstname: 'South' });
    slow.flush({ status: false });
    await settle();
    expect(session.auth?.data.firstname).toBe('South');
    expect(flags.at(-1)).toBe(true);
    expect(phone.preferences.has('north orvanecrm-auth-token')).toBe(true);
  });

  it('stays with its own when another tab chooses, until that is removed', async () => {
    const { session } = await startSession();
    // Written straight to the store, so this session hears nothing of it. The stored flag now says
    // SOUTH, while the session goes on with NORTH.
    connect(SOUTH, OFFICE, NORTH);
    await session.loadAuthData();
    expect(session.BASE_URL).toBe(NORTH.url);
    const connections = TestBed.inject(Connections);
    await connections.remove(OFFICE);
    // New tabs still begin with what was chosen last.
    const flags = [NORTH, SOUTH].map(({ url }) => ({ url, active: url === SOUTH.url }));
    expect(phone.stored.get('base_url-key')).toMatchObject(flags);
    // With its own installation gone, the session has nothing left to hold on to, and the next
    // load follows the stored flag to SOUTH.
    await connections.remove(NORTH);
    await session.loadAuthData();
    expect(session.BASE_URL).toBe(SOUTH.url);
  });

  // An empty list is a successful answer but names nobody. Taking it over would leave a session
  // without a staff id, which the address of the next refresh needs.
  it('replaces nobody by an answer without a staff id', async () => {
    const { session, flags } = await startSession();
    staffRefresh().flush([]);
    expect(session.auth?.data.staffid).toBe(1);
    expect(flags.at(-1)).toBe(true);
  });

  // The choice has to be stored before the session moves. Otherwise it would work at SOUTH now and
  // be back at NORTH after the next start.
  it('stays with the old installation when the list cannot be stored', async () => {
    connect(NORTH, SOUTH);
    const { session } = await startSession();
    phone.storeIsFull = true;
    expect(await session.switchAccount(SOUTH)).toBe(false);
    expect(session.BASE_URL).toBe(NORTH.url);
    expect(toast).toHaveBeenCalledWith(expect.any(String), 'danger');
  });

  describe('when another installation becomes the active one', () => {
    let session: AuthenticationService;

    beforeEach(async () => {
      connect(NORTH, SOUTH);
      ({ session } = await startSession());
      staffRefresh().flush({ staffid: 1 });
    });

    it('asks the old one until its screens are closed', async () => {
      // Runs while the old screens are being closed. What they still send has to go to NORTH with
      // NORTH's token, so the change may take effect only once this has finished.
      session.leave = async () => void (await ask('/vandrix/v1/x'));
      await session.switchAccount(SOUTH);
      const { request } = server.expectOne(`${NORTH.url}/vandrix/v1/x`);
      expect(request.headers.get('Authorization')).toBe('north-token');
      expect(session.BASE_URL).toBe(SOUTH.url);
      expect(session.auth?.token).toBe('south-token');
    });

    // Closing the screens would throw the user out of them for nothing.
    it('closes nothing when that has been the active one all along', async () => {
      session.leave = vi.fn();
      await session.switchAccount(NORTH);
      expect(session.leave).not.toHaveBeenCalled();
    });

    it('signs in and out where that was begun', async () => {
      // Both are called at NORTH but subscribed to only after the switch, when firstValueFrom asks
      // for their values. They pass if the installation is noted at the call, not at the
      // subscription.
      const [leaving, entering] = [session.logout(), session.login(new FormData())];
      await session.switchAccount(SOUTH);
      const [left, entered] = [firstValueFrom(leaving), firstValueFrom(entering)];
      await settle();
      staffRefresh(SOUTH.url).flush({ staffid: 1 });
      server.expectOne(`${NORTH.url}/vandrix/v1/login/logout/1/phone-1`).flush(null);
      // False here, whereas signing out of the installation that is still active gives true.
      expect(await left).toBe(false);
      const result = { token: 'new', key: 'new', data: { staffid: 2 } };
      server.expectOne(`${NORTH.url}/vandrix/v1/login/auth`).flush({ result });
      await entered;
      expect(session.isAuthenticated.value).toBe(true);
      // The new sign-in is stored for NORTH without touching the session, which stays with SOUTH's
      // token.
      expect(session.auth?.token).toBe('south-token');
      expect(phone.preferences.get('north orvanecrm-auth-token')).toContain('new');
    });
  });

  it('leaves nothing of one person to the next', async () => {
    const { session } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    phone.stored.set('north-customers', ['of the first']);
    // Sent with the first person's sign-in and left open, while the next request is refused and
    // ends that sign-in.
    const { answer } = await ask('/vandrix/v1/late');
    await ask('/vandrix/v1/x');
    server
      .expectOne(`${NORTH.url}/vandrix/v1/x`)
      .flush({ message: 'Expired' }, { status: 401, statusText: 'No' });
    await settle();

    const entered = firstValueFrom(session.login(new FormData()));
    await settle();
    const result = { token: 'second', key: 'second', data: { staffid: 2 } };
    server.expectOne(`${NORTH.url}/vandrix/v1/login/auth`).flush({ result });
    await entered;
    expect(phone.stored.has('north-customers')).toBe(false);
    // The first person's answer comes when the second has signed in. It is filtered out, so the
    // request ends empty and its caller gets a failure, not somebody else's customers.
    server.expectOne(`${NORTH.url}/vandrix/v1/late`).flush(['of the first']);
    expect(await answer).not.toHaveProperty('value');
  });

  it('leaves nothing but the installations to whoever finds the phone after a sign-out', async () => {
    const { session } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    phone.stored.set('north-customers', ['of the first']);
    const left = firstValueFrom(session.logout());
    await settle();
    server.expectOne(`${NORTH.url}/vandrix/v1/login/logout/1/phone-1`).flush(null);
    expect(await left).toBe(true);
    // The list has to stay, or the next person would have to connect the installation again before
    // signing in.
    expect([...phone.stored.keys()]).toEqual(['base_url-key']);
  });

  describe('when a screen has read somebody', () => {
    // Sends the event that a screen sends once it has read a staff member. If that is the person
    // signed in, the session asks for their rights again.
    const read = (staffid: number) =>
      TestBed.inject(SharedService).dispatchEvent({ event: 'admin:get_staff', data: { staffid } });

    it("takes over nobody else's rights", async () => {
      await startSession();
      staffRefresh().flush({ staffid: 1 });
      read(2);
      await settle();
      server.expectNone(`${NORTH.url}/vandrix/v2/staffs/2`);
    });

    it('keeps the rights of one installation out of the next', async () => {
      connect(NORTH, SOUTH);
      const { session } = await startSession();
      staffRefresh().flush({ staffid: 1 });
      read(1);
      await settle();
      // The refresh that the event set off. It is answered after the switch and would make an
      // administrator of the person at SOUTH, who has staff id 1 as well.
      const late = staffRefresh();
      await session.switchAccount(SOUTH);
      await settle();
      staffRefresh(SOUTH.url).flush({ staffid: 1 });
      late.flush({ staffid: 1, admin: '1' });
      expect(session.hasPermission('invoices', 'delete')).toBe(false);
    });
  });

  // The administrator's data from NORTH must not linger just because there is nothing to replace
  // it with.
  it('knows nobody at an installation without a sign-in', async () => {
    const newcomer = { ...SOUTH, identifier: 'new' };
    connect(NORTH, newcomer);
    const { session } = await startSession();
    staffRefresh().flush({ staffid: 1, admin: '1' });
    await session.switchAccount(newcomer);
    expect(session.auth).toBeUndefined();
  });

  it('leads whoever is not signed in to the sign-in screen, and says nothing of it', async () => {
    connect({ ...SOUTH, identifier: 'new' });
    await startSession();
    const { answer } = await ask('/vandrix/v1/x');
    // Already on its way before the server has answered, as the missing sign-in is noticed when
    // the request is sent. The 401 adds nothing, so it ends the request without a value, which
    // firstValueFrom reports as an EmptyError.
    expect(goTo).toHaveBeenCalledWith('/login', { replaceUrl: true });
    const refusal = { status: 401, statusText: 'No' };
    server.expectOne(`${SOUTH.url}/vandrix/v1/x`).flush({ message: 'Expired' }, refusal);
    expect(await answer).toEqual({ failure: expect.any(EmptyError) });
    expect(toast).not.toHaveBeenCalled();
  });

  // Were a failed read taken for an empty list, adding one installation would store a list of one
  // and lose the other two. So all three changes are refused, and both entries are there once the
  // store works again.
  it('takes a list that it could not read for no empty one', async () => {
    connect(NORTH, SOUTH);
    const { session } = await startSession();
    phone.storeFails = true;
    const connections = TestBed.inject(Connections);
    expect(await connections.add({ ...SOUTH, url: 'https://new.test' })).toBe(false);
    expect(await connections.remove(SOUTH)).toBe(false);
    expect(await session.switchAccount(SOUTH)).toBe(false);
    phone.storeFails = false;
    expect(await connections.all()).toHaveLength(2);
    expect(await connections.active()).toMatchObject(NORTH);
  });

  it('knows the installations of a store that was emptied, but for those that were removed', async () => {
    connect(NORTH, SOUTH);
    const connections = TestBed.inject(Connections);
    await connections.remove(SOUTH);
    const left = await connections.all();
    // The store loses everything, but a copy of the list is kept among the preferences. A removal
    // has to reach that copy too, or SOUTH would come back here.
    phone.stored.clear();
    expect(await connections.all()).toEqual(left);
    await connections.remove(NORTH);
    expect(await connections.all()).toEqual([]);
  });

  it('takes a damaged list for none, so that somebody can connect anew', async () => {
    const connections = TestBed.inject(Connections);
    phone.stored.set('base_url-key', 'damaged');
    // The list itself is unusable, so the copy is read and its null entry is skipped. Further down
    // the copy is cut off in the middle as well, and adding must still work with neither.
    phone.preferences.set('base_url-copy', JSON.stringify([null, NORTH]));
    expect(await connections.all()).toEqual([NORTH]);
    phone.preferences.set('base_url-copy', '[{"url":"https://no');
    expect(await connections.add(SOUTH)).toBe(true);
    expect(await connections.active()).toMatchObject(SOUTH);
  });

  it('asks for a sign-in when the keystore fails, and loses none', async () => {
    // Set before the start, so there is no sign-in in memory to fall back on. The record can't be
    // read, which is no reason to delete it.
    phone.keystoreFails = true;
    const { flags } = await startSession();
    expect(flags.at(-1)).toBe(false);
    expect(phone.preferences.has('north orvanecrm-auth-token')).toBe(true);
  });

  it('signs on when the keystore fails in use, as that of a locked iPhone does', async () => {
    await startSession();
    // This time the sign-in has been read once before, and that is what the request is signed
    // with.
    phone.keystoreFails = true;
    await ask('/vandrix/v1/x');
    const { request } = server.expectOne(`${NORTH.url}/vandrix/v1/x`);
    expect(request.headers.get('Authorization')).toBe('north-token');
  });

  it('takes nobody for who was there before when the keystore fails right after a sign-in', async () => {
    const { session } = await startSession();
    const signIns = TestBed.inject(SignIns);
    // Storing has to renew what is held in memory too. If it didn't, the failing keystore would
    // bring back the person who was there before.
    await signIns.store(NORTH, { ...session.auth!, token: 'newcomer' });
    phone.keystoreFails = true;
    expect(await signIns.of(NORTH)).toMatchObject({ token: 'newcomer' });
  });

  // The limit is 60 seconds, and five times that, 300, when the form contains a Blob. The failure
  // isn't the one for a missing connection: the server may have taken in what was posted, so the
  // text has to be one that doesn't invite a second try.
  it.each([
    ['a minute', undefined, 60],
    ['five minutes for a file', new Blob(['x']), 300],
  ])('ends a request after %s of silence', async (_, file, seconds) => {
    await startSession();
    // Faked only now, as startSession needs a real setTimeout to get past its pause.
    vi.useFakeTimers();
    try {
      const form = new FormData();
      if (file) form.append('file', file);
      const failed = vi.fn();
      http.post('/vandrix/v1/x', form).subscribe({ error: failed });
      await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
      expect(failed).not.toHaveBeenCalled();
      await vi.advanceTimersByTimeAsync(1);
      expect(failed).toHaveBeenCalledWith('request_failed_unanswered');
    } finally {
      vi.useRealTimers();
    }
  });

  it('grants what the rights name, and everything to an administrator', async () => {
    const { session } = await startSession();
    // The right to view one's own tasks doesn't include viewing all. Asked with a list, a single
    // match is enough.
    const permissions = [{ feature: 'tasks', capability: 'view_own' }];
    staffRefresh().flush({ staffid: 1, permissions });
    expect(session.hasPermission('tasks', 'view')).toBe(false);
    expect(session.hasPermission('tasks', ['view', 'view_own'])).toBe(true);
    // Loads a second time, so that there is a new refresh to answer, now as an administrator, whom
    // no permission has to be named for.
    await session.loadAuthData();
    await settle();
    staffRefresh().flush({ staffid: 1, admin: '1' });
    expect(session.hasPermission('invoices', 'delete')).toBe(true);
  });

  // The answer to a sign-in goes unsigned but is still read as it is meant. So the object with the
  // place 1 for a name becomes a list and grants its right, while an empty text and false must be
  // taken for no rights and not break the check.
  it.each([
    ['a list that has lost an entry', { 1: { feature: 'tasks', capability: 'view' } }, true],
    ['an empty text', '', false],
    ['false', false, false],
  ])('reads the rights that a sign-in brings as %s', async (_, permissions, isGranted) => {
    const { session } = await startSession();
    staffRefresh().flush({ staffid: 1 });
    const signedIn = firstValueFrom(session.login(new FormData()));
    await settle();
    const data = { staffid: 2, permissions, departments: { 2: { name: 'Sales' } } };
    server
      .expectOne(`${NORTH.url}/vandrix/v1/login/auth`)
      .flush({ result: { token: 'new-token', key: 'new-key', data } });
    await signedIn;
    expect(session.hasPermission('tasks', 'view')).toBe(isGranted);
    expect(session.auth?.data).toMatchObject({ departments: [{ name: 'Sales' }] });
  });
});
