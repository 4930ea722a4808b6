/**
 * Process-wide marks that keep a passing "no session" from being taken for a lost one: while the stored session
 * is being read, and while one that has just arrived is being stored.
 */
let loading = false;
let hydrating = false;
let generation = 0;

export const setAuthSessionLoading = (value: boolean): void => {
  loading = value;
};
export const setAuthSessionHydrating = (value: boolean): void => {
  hydrating = value;
};
export const shouldSuppressUnauthorizedRedirect = (): boolean => loading || hydrating;

/** Rises with every sign-in and sign-out, so that a slower operation can tell that it has been overtaken. */
export const bumpAuthLoadGeneration = (): number => ++generation;
export const getAuthLoadGeneration = (): number => generation;
