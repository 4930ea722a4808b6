import { render } from '@testing-library/react';
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { useOnLayout } from './layout-event';

const onLayout = vi.fn();
function Box({ name }: { name?: string }) {
  const box = useRef<HTMLDivElement>(null);
  useOnLayout(box, () => onLayout(box.current?.title));
  return name ? <div key={name} ref={box} title={name} /> : null;
}

test('reports the size of elements that appear later or replace another one', () => {
  const { rerender } = render(<Box />);
  expect(onLayout).not.toHaveBeenCalled();
  for (const name of ['list', 'list', 'another']) rerender(<Box name={name} />);
  expect(onLayout.mock.calls).toEqual([['list'], ['another']]);
});
