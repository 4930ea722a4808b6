/**
 * Process-wide flags: while the stored session is being read or a new one is being saved, a missing session
 * does not count as a lost one.
 */

let authSessionLoading = false;
let authSessionHydrating = false;

export const setAuthSessionLoading = (value: boolean): void => {
  authSessionLoading = value;
};
export const setAuthSessionHydrating = (value: boolean): void => {
  authSessionHydrating = value;
};
export const shouldSuppressUnauthorizedRedirect = (): boolean => authSessionLoading || authSessionHydrating;
