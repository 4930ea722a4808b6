import { render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from './events';
import { laterPart } from './later-part';

test('a later part is not in the first render, appears automatically, and then renders immediately', async () => {
  const Panel = laterPart(async () => ({ name }: { name: string }) => <p>{name}</p>);
  const first = render(<Panel name="panel" />);
  expect(first.container.textContent).toBe('');
  expect(await screen.findByText('panel')).toBeTruthy();
  first.unmount();
  expect(render(<Panel name="again" />).container.textContent).toBe('again');
});

test('a loading error does not affect the rest of the screen, and loading is retried', async () => {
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
  expect(await screen.findByText('panel')).toBeTruthy();
});

test('events sent before a part is loaded are replayed', async () => {
  const onEvent = vi.fn();
  function Points() {
    useCrossPlatformEvent('credit_done', onEvent);
    return <p>points</p>;
  }
  const Later = laterPart(async () => Points, { eventsToReplay: ['credit_done'] });
  render(<Later />);
  emitCrossPlatformEvent('credit_done', {});
  await waitFor(() => expect(onEvent).toHaveBeenCalledOnce());
});
