/** What the connect screen hands to the sign-in screen. */
export interface LoginNavigationState {
  is_demo: boolean;
  qr_code_otp: string;
}
