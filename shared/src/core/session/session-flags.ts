/**
 * Process-wide flags: while the stored session is being read or a new one is being saved, a missing session
 * does not count as a lost one.
 */

let authSessionLoading = false;
let authSessionHydrating = false;
let authLoadGeneration = 0;

export const setAuthSessionLoading = (value: boolean): void => {
  authSessionLoading = value;
};
export const setAuthSessionHydrating = (value: boolean): void => {
  authSessionHydrating = value;
};
export const shouldSuppressUnauthorizedRedirect = (): boolean => authSessionLoading || authSessionHydrating;

/** Increases with every sign-in and sign-out, so that a slower operation can detect that it is outdated. */
export const bumpAuthLoadGeneration = (): number => ++authLoadGeneration;
export const getAuthLoadGeneration = (): number => authLoadGeneration;
