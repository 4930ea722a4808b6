/**
 * Process-wide marks that keep a passing "no session" from being taken for a lost one: while the stored session
 * is being read, and while one that has just arrived is being stored.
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

/** Rises with every sign-in and sign-out, so that a slower operation can tell that it has been overtaken. */
export const bumpAuthLoadGeneration = (): number => ++authLoadGeneration;
export const getAuthLoadGeneration = (): number => authLoadGeneration;
