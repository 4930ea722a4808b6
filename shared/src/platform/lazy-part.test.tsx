import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Suspense } from 'react';
import { expect, test, vi } from 'vitest';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { lazyPart } from './lazy-part';

test('a part is loaded once, on its first render; a preloaded one renders without a fallback', async () => {
  const load = vi.fn(async () => ({ name }: { name: string }) => <p>{name}</p>);
  const Late = lazyPart(load);
  const Early = lazyPart(load);
  await Early.preload();
  expect(load).toHaveBeenCalledOnce();
  const { container } = render(
    <>
      <Suspense fallback="…">
        <Late name="late" />
      </Suspense>
      <Suspense fallback="…">
        <Early name="early" />
      </Suspense>
    </>,
  );
  expect(container.textContent).toBe('…early');
  await act(async () => {});
  expect(await screen.findByText('late')).toBeTruthy();
  expect(load).toHaveBeenCalledTimes(2);
});

test('a part that failed to load is loaded again on retry', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  let isOffline = true;
  const Part = lazyPart(async () => {
    if (isOffline) throw new Error('offline');
    return ({ text }: { text: string }) => <p>{text}</p>;
  });
  render(
    <ContentErrorBoundary text="无法显示">
      <Suspense>
        <Part text="到了" />
      </Suspense>
    </ContentErrorBoundary>,
  );
  const retry = await screen.findByRole('button', { name: '重试' });
  isOffline = false;
  await new Promise((resolve) => setTimeout(resolve, 300));
  await userEvent.click(retry);
  expect(await screen.findByText('到了')).toBeTruthy();
});

test('a script that was lost once is requested again', async () => {
  const load = vi
    .fn(async () => () => <p>到了</p>)
    .mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  const Part = lazyPart(load);
  render(
    <Suspense>
      <Part />
    </Suspense>,
  );
  expect(await screen.findByText('到了')).toBeTruthy();
});
