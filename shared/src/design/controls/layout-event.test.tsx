import { render } from '@testing-library/react';
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { useOnLayout } from './layout-event';

const told = vi.fn();
function Box({ name }: { name?: string }) {
  const box = useRef<HTMLDivElement>(null);
  useOnLayout(box, () => told(box.current?.title));
  return name ? <div key={name} ref={box} title={name} /> : null;
}

test('an element that comes late, or takes the place of another one, tells its size too', () => {
  const { rerender } = render(<Box />);
  expect(told).not.toHaveBeenCalled();
  for (const name of ['list', 'list', 'another']) rerender(<Box name={name} />);
  expect(told.mock.calls).toEqual([['list'], ['another']]);
});
