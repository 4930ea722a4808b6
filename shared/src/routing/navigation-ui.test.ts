import { expect, test } from 'vitest';
import { createNavigationUIStore } from './navigation-ui';

test('the dialog that holds the claim keeps it until it lets go', () => {
  const store = createNavigationUIStore();
  const { registerAutoPopupEligibility: register } = store.getState();
  const leaveWalk = register('walkit');
  const leavePhone = register('phone_bind');
  expect(store.getState().autoPopupActive).toBe('walkit');
  leaveWalk();
  leaveWalk();
  expect(store.getState().autoPopupActive).toBe('phone_bind');
  leavePhone();
  expect(store.getState().autoPopupActive).toBeNull();
});

test('the membership page itself never asks for the membership dialog', () => {
  const { getCreditModalShouldOpenFromWindow: asked } = createNavigationUIStore().getState();
  window.history.replaceState(null, '', '/#/customer?modal=credit');
  expect(asked()).toBe(true);
  window.history.replaceState(null, '', '/#/credit-modal?modal=credit');
  expect(asked()).toBe(false);
  window.history.replaceState(null, '', '/');
});
