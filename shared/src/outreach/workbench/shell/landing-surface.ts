interface LandingState {
  isSessionLoading: boolean;
  /** Stays true when the session ends by itself. */
  isUserKnown: boolean;
  isSignedIn: boolean;
  /** The list of assistants was loaded at least once. */
  isLoaded: boolean;
  hasFailed: boolean;
  agentCount: number;
}
type LandingSurface = 'loading' | 'signed_out' | 'failed' | 'quick_start' | 'workbench';

/** Chooses the first view of the outreach page. A failed load is not treated as an empty list. */
export function resolveOutreachLandingSurface(state: LandingState): LandingSurface {
  if (!state.isUserKnown) return state.isSessionLoading ? 'loading' : 'quick_start';
  // A lost session closes neither the workbench nor the setup of a first assistant.
  if (state.agentCount > 0) return 'workbench';
  if (state.isLoaded) return 'quick_start';
  if (!state.isSignedIn) return 'signed_out';
  return state.hasFailed ? 'failed' : 'loading';
}
