import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { useStepIn, useWayBack } from './way-back';

function View({ leave, children }: { leave: () => void; children?: ReactNode }) {
  useStepIn(true, leave);
  return children;
}
function Page({ children }: { children: ReactNode }) {
  useWayBack();
  return children;
}

/** As the browser does after its way back to the entry that counts `steps`. */
function goBackTo(entry: { index: number }, steps: number): void {
  entry.index -= 1;
  window.history.replaceState({ steps }, '');
  window.dispatchEvent(new PopStateEvent('popstate'));
}

it('leaves the inner of two views first, also when both were there from the beginning', () => {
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

it('still leaves what is open on a phone that is held sideways, where its frame is missing', () => {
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
