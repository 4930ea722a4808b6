import { act, render, screen } from '@testing-library/react';
import { Suspense } from 'react';
import { expect, test, vi } from 'vitest';
import { lazyPart } from './lazy-part';

test('a part is loaded once, when first drawn; one loaded before is drawn without a fallback', async () => {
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
