import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { useBackHandler, useBackNavigation } from './back-navigation';

function View({ leave, children }: { leave: () => void; children?: ReactNode }) {
  useBackHandler(true, leave);
  return children;
}
function Page({ children }: { children: ReactNode }) {
  useBackNavigation();
  return children;
}

/** Simulates the browser's back navigation to a history entry. */
function goBackTo(entry: { index: number }, steps: number): void {
  entry.index -= 1;
  window.history.replaceState({ steps }, '');
  window.dispatchEvent(new PopStateEvent('popstate'));
}

it('closes the inner of two views first, also when both were open from the start', () => {
  const currentEntry = { index: 5 };
  vi.stubGlobal('navigation', { currentEntry });
  const [outer, inner] = [vi.fn<() => void>(), vi.fn<() => void>()];
  render(
    <Page>
      <View leave={outer}>
        <View leave={inner} />
      </View>
    </Page>,
  );
  expect(window.history.state).toMatchObject({ steps: 2 });
  goBackTo(currentEntry, 1);
  expect([inner, outer].map((leave) => leave.mock.calls.length)).toEqual([1, 0]);
});

it('still closes open views on phones in landscape, where the phone frame is not rendered', () => {
  const currentEntry = { index: 5 };
  vi.stubGlobal('navigation', { currentEntry });
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const leave = vi.fn<() => void>();
  render(<Page>{null}</Page>).unmount();
  render(<View leave={leave} />);
  expect(window.history.state).toMatchObject({ steps: 1 });
  goBackTo(currentEntry, 0);
  expect(leave).toHaveBeenCalledOnce();
});
