import { expect, test } from 'vitest';
import { createNavigationUIStore } from './navigation-ui';

test('a dialog keeps its claim until it is released', () => {
  const store = createNavigationUIStore();
  const { registerAutoPopupEligibility: register } = store.getState();
  const releaseWalkit = register('walkit');
  const releasePhoneBind = register('phone_bind');
  expect(store.getState().autoPopupActive).toBe('walkit');
  releaseWalkit();
  releaseWalkit();
  expect(store.getState().autoPopupActive).toBe('phone_bind');
  releasePhoneBind();
  expect(store.getState().autoPopupActive).toBeNull();
});

test('the membership page never opens the membership dialog', () => {
  const { getCreditModalShouldOpenFromWindow: shouldOpen } = createNavigationUIStore().getState();
  window.history.replaceState(null, '', '/#/customer?modal=credit');
  expect(shouldOpen()).toBe(true);
  window.history.replaceState(null, '', '/#/credit-modal?modal=credit');
  expect(shouldOpen()).toBe(false);
  window.history.replaceState(null, '', '/');
});
