import { render, screen } from '@testing-library/react';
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
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { rerender } = render(client('/chat', <Broken />));
  expect(screen.getByText('title bar')).toBeTruthy();
  expect(screen.getByRole('button', { name: '重新加载' })).toBeTruthy();
  rerender(client('/customer', 'customers'));
  expect(screen.getByText('customers')).toBeTruthy();
});
