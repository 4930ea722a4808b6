import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { NavigationContextValue } from './navigation-state';

/** The dependencies of every slice of the navigation store. */
interface SliceTools {
  set: StoreApi<NavigationContextValue>['setState'];
  get: () => NavigationContextValue;
  /** Slices must not load anything for guests: any request would open the sign-in dialog. */
  isSignedIn: () => boolean;
  userId: () => string;
}
export type CreateSlice<Slice> = (tools: SliceTools) => Slice;

export const createSliceTools = (
  { setState, getState }: Pick<StoreApi<NavigationContextValue>, 'setState' | 'getState'>,
  auth: StoreApi<AuthContextValue>,
): SliceTools => ({
  set: setState,
  get: getState,
  isSignedIn: () => auth.getState().isAuthenticated,
  userId: () => auth.getState().authData?.userId ?? '',
});
