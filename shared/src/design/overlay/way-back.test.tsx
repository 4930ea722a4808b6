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
  currentEntry.index = 4;
  window.history.replaceState({ steps: 1 }, '');
  window.dispatchEvent(new PopStateEvent('popstate'));
  expect([inner, outer].map((leave) => leave.mock.calls.length)).toEqual([1, 0]);
});
