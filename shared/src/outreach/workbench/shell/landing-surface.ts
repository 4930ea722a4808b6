interface LandingState {
  isSessionLoading: boolean;
  isSignedIn: boolean;
  /** The user is known, but the session has ended. */
  isSessionLost: boolean;
  /** The list of assistants was loaded at least once. */
  isLoaded: boolean;
  hasFailed: boolean;
  agentCount: number;
}
type LandingSurface = 'loading' | 'signed_out' | 'failed' | 'quick_start' | 'workbench';

/** Chooses the first view of the outreach page. A failed load is not treated as an empty list. */
export function resolveOutreachLandingSurface(state: LandingState): LandingSurface {
  if (state.isSessionLoading) return 'loading';
  // A first assistant that is being set up stays visible.
  if (!state.isSignedIn) return state.isSessionLost && !state.isLoaded ? 'signed_out' : 'quick_start';
  if (state.agentCount > 0) return 'workbench';
  if (state.isLoaded) return 'quick_start';
  return state.hasFailed ? 'failed' : 'loading';
}
