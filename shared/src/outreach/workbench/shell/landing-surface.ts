interface Known {
  isSessionLoading: boolean;
  isSignedIn: boolean;
  /** The list of assistants has come at least once. */
  isLoaded: boolean;
  hasFailed: boolean;
  agentCount: number;
}
type LandingSurface = 'loading' | 'failed' | 'quick_start' | 'workbench';

/** What the page of outreach begins with. A list that could not be read is not an empty one. */
export function resolveOutreachLandingSurface(known: Known): LandingSurface {
  if (known.isSessionLoading) return 'loading';
  if (!known.isSignedIn) return 'quick_start';
  if (known.agentCount > 0) return 'workbench';
  if (known.isLoaded) return 'quick_start';
  return known.hasFailed ? 'failed' : 'loading';
}
