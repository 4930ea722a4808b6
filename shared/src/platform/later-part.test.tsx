import { render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from './events';
import { laterPart } from './later-part';

test('a later part is missing from the first drawing, comes by itself, and is drawn at once from then on', async () => {
  const Panel = laterPart(async () => ({ name }: { name: string }) => <p>{name}</p>);
  const first = render(<Panel name="panel" />);
  expect(first.container.textContent).toBe('');
  expect(await screen.findByText('panel')).toBeTruthy();
  first.unmount();
  expect(render(<Panel name="again" />).container.textContent).toBe('again');
});

test('one that cannot be fetched leaves the rest of the screen as it is, and comes when it can be', async () => {
  let isBroken = true;
  const Panel = laterPart(async () => {
    if (isBroken) throw new Error('no file');
    return () => <p>panel</p>;
  });
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const { container } = render(
    <main>
      text
      <Panel />
    </main>,
  );
  await waitFor(() => expect(log).toHaveBeenCalled());
  expect(container.textContent).toBe('text');
  isBroken = false;
  expect(await screen.findByText('panel', {}, { timeout: 5000 })).toBeTruthy();
});

test('what was asked of a part before it was there is done once it is', async () => {
  const done = vi.fn();
  function Points() {
    useCrossPlatformEvent('credit_done', done);
    return <p>points</p>;
  }
  const Later = laterPart(async () => Points, { hears: ['credit_done'] });
  render(<Later />);
  emitCrossPlatformEvent('credit_done', {});
  await screen.findByText('points');
  expect(done).toHaveBeenCalledOnce();
});
