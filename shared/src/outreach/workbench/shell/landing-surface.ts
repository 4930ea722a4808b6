interface LandingState {
  isSessionLoading: boolean;
  isSignedIn: boolean;
  /** The list of assistants was loaded at least once. */
  isLoaded: boolean;
  hasFailed: boolean;
  agentCount: number;
}
type LandingSurface = 'loading' | 'failed' | 'quick_start' | 'workbench';

/** Chooses the first view of the outreach page. A failed load is not treated as an empty list. */
export function resolveOutreachLandingSurface(state: LandingState): LandingSurface {
  if (state.isSessionLoading) return 'loading';
  if (!state.isSignedIn) return 'quick_start';
  if (state.agentCount > 0) return 'workbench';
  if (state.isLoaded) return 'quick_start';
  return state.hasFailed ? 'failed' : 'loading';
}
