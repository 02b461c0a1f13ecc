/**
 * What the app knows of the outside world when it is built.
 *
 * `npm start` serves the demo CRM, the maker's back end and the assistant beside the app, so all of
 * them are found where the app itself came from. On a phone nothing lies beside the app: put the
 * real addresses here before `npm run phone`.
 */
const besideTheApp = window.location.origin;

export const environment = {
  /** The installation behind "Take me in", and the staff member who signs in there. */
  demo: {
    url: `${besideTheApp}/crm/haldenmarsh`,
    email: 'maren.lindqvist@haldenmarsh.com',
    password: '20264815',
  },

  /** Update notices and notification preferences. */
  makerUrl: `${besideTheApp}/maker`,

  /** The AI assistant. */
  assistantUrl: `${besideTheApp}/assistant`,

  store: { androidPackage: 'com.orvane.crm', iosAppId: '6449120385' },
};
