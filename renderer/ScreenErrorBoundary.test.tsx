/*
 * Checks both ways out of a crashed screen: a changed route and the retry button. The client
 * helper puts a header beside the boundary, to show that a crash leaves the rest of the page
 * standing.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { ScreenErrorBoundary } from './ScreenErrorBoundary';

const Broken = (): never => {
  throw new Error('broken');
};

const client = (route: string, page: React.ReactNode) => (
  <>
    <header>title bar</header>
    <ScreenErrorBoundary route={route}>{page}</ScreenErrorBoundary>
  </>
);

test('a broken screen offers to reload the page and recovers on another route', () => {
  // React logs caught render errors, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { rerender } = render(client('/chat', <Broken />));
  expect(screen.getByText('title bar')).toBeTruthy();
  expect(screen.getByRole('button', { name: '重新加载' })).toBeTruthy();
  // The boundary instance stays mounted; the new route alone clears its failure.
  rerender(client('/customer', 'customers'));
  expect(screen.getByText('customers')).toBeTruthy();
});

test('a screen whose code was missing is drawn after a retry', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  let isMissing = true;
  const Screen = () => {
    if (isMissing) throw new TypeError('Failed to fetch dynamically imported module');
    return 'customers';
  };
  render(client('/customer', <Screen />));
  // Changing the variable draws nothing: the error stays until the click resets the boundary,
  // which then renders Screen again.
  isMissing = false;
  await userEvent.click(screen.getByRole('button', { name: '重试' }));
  expect(screen.getByText('customers')).toBeTruthy();
});
