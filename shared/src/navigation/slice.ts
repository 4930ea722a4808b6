import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { NavigationContextValue } from './navigation-state';

/** What every part of the navigation store is made with. */
interface SliceTools {
  set: StoreApi<NavigationContextValue>['setState'];
  get: () => NavigationContextValue;
  /** Guests are asked to sign in by any request, so nothing may be loaded for them. */
  isSignedIn: () => boolean;
  userId: () => string;
}
export type Slice<Key extends keyof NavigationContextValue> = (
  tools: SliceTools,
) => Pick<NavigationContextValue, Key>;

export const createSliceTools = (
  { setState, getState }: Pick<StoreApi<NavigationContextValue>, 'setState' | 'getState'>,
  auth: StoreApi<AuthContextValue>,
): SliceTools => ({
  set: setState,
  get: getState,
  isSignedIn: () => auth.getState().isAuthenticated,
  userId: () => auth.getState().authData?.userId ?? '',
});
