import { expect, test } from 'vitest';
import { resolveOutreachLandingSurface } from './landing-surface';

const SIGNED_IN = {
  isSessionLoading: false,
  isUserKnown: true,
  isSignedIn: true,
  isLoaded: false,
  hasFailed: false,
  agentCount: 0,
};
const LOST = { isSignedIn: false };
const GUEST = { isSignedIn: false, isUserKnown: false };
test.each([
  ['a guest', 'quick_start', GUEST],
  ['a guest whose session is loading', 'loading', { ...GUEST, isSessionLoading: true }],
  ['a user whose assistants are loading', 'loading', {}],
  ['a user whose assistants could not be loaded', 'failed', { hasFailed: true }],
  ['a user without assistants', 'quick_start', { isLoaded: true }],
  ['a user with assistants', 'workbench', { agentCount: 1 }],
  ['a user with assistants whose session is renewed', 'workbench', { agentCount: 1, isSessionLoading: true }],
  ['a user with assistants who lost the session', 'workbench', { ...LOST, agentCount: 1 }],
  ['a user without assistants who lost the session', 'quick_start', { ...LOST, isLoaded: true }],
  ['a user who lost the session before assistants were loaded', 'signed_out', LOST],
])('the page of %s starts with %s', (_, surface, changes) =>
  expect(resolveOutreachLandingSurface({ ...SIGNED_IN, ...changes })).toBe(surface),
);
