/*
 * Holds the routes by which somebody signs in, and the one that reads a person again later.
 * Signing in by password and by code ends in the same step, which opens a session and sends it
 * along with the person's record and count of unread notifications.
 */
import { asSent } from './answers.ts';
import { hashed } from './fields.ts';
import { HttpFailure, Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { accepted, ok, type Routes } from './kind.ts';

function open(crm: Installation, staff: Row) {
  const data = signedInStaff(crm, staff);
  return ok({ status: true, result: { ...crm.openSession(staff['staffid']), data } });
}

/** Somebody as their own app sees them. */
function signedInStaff(crm: Installation, staff: Row): Row {
  const isUnread = (row: Row) => !row['isread'] && row['touserid'] === staff['staffid'];
  const total_unread_notifications = crm.rows('notifications').filter(isUnread).length;
  // Taken off after the conversion, so that the stored hash does not leave with the record.
  const { password: _, ...person } = asSent('staffs', { crm, staff })(staff);
  return { ...person, total_unread_notifications };
}

/** Reached without a sign-in. */
export const openRoutes: Routes = {
  'GET v1/validate_url': ({ crm }) => {
    const { domain, color, background, hasLogo } = crm.profile;
    return ok({
      status: true,
      url: crm.address,
      identifier: crm.name,
      domain,
      color,
      background,
      company_logo: hasLogo ? `${crm.address}/uploads/logo.png` : '',
      company_logo_dark: '',
    });
  },
  'POST v1/login/auth': ({ crm, body }) => {
    const { email, password } = body.values;
    const staff = crm.rows('staffs').find((row) => row['email'] === email);
    // An unknown address and a wrong password get the same message, so the answer does not tell
    // which of them it was.
    if (!staff || staff['password'] !== hashed(password)) {
      throw new HttpFailure(401, 'Invalid email or password');
    }
    // Compared as text, so that 1 and '1' both count as active.
    if (String(staff['active']) !== '1') throw new HttpFailure(401, 'Inactive account');
    return open(crm, staff);
  },
  'POST v1/login/qr_code_otp': ({ crm, body }) => {
    // A code that yields no known staff id ends in the 404 below.
    const staff = crm.find('staffs', crm.redeemCode(body.values['qr_code_otp']));
    if (!staff) throw new HttpFailure(404, 'This code is no longer valid');
    return open(crm, staff);
  },
  'POST v1/login/forgot_password': ({ crm, body }) => {
    const staff = crm.rows('staffs').find((row) => row['email'] === body.values['email']);
    if (!staff) throw new Refusal('Email not found');
    return accepted('Check your email for further instructions resetting your password');
  },
  'GET v1/login/logout/:id/:device': () => accepted('Logged out'),
};

export const sessionRoutes: Routes = {
  'GET v2/staffs/:id': ({ crm, params }) => {
    const staff = crm.find('staffs', params['id']);
    // A refusal, not a 401: the app gets `status: false` in an otherwise good answer.
    if (!staff || String(staff['active']) !== '1') throw new Refusal('Inactive account');
    return ok(signedInStaff(crm, staff));
  },
};
