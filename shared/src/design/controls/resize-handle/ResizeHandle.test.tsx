/*
 * Checks dragging, the limits and the arrow keys of `ResizeHandle`, and that `PanelEdge` changes
 * the width of its parent. The test DOM computes no layout, so `offsetWidth` is 0 and the handle
 * falls back to the `width` prop of 300.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PanelEdge } from './PanelEdge';
import { ResizeHandle } from './ResizeHandle';

const LIMITS = { min: 240, max: 900 };

// Drags start at x = 100 with a width of 300. Moving to 150 gives 350 at the right edge but 250 at
// the left one, where moving right shrinks the column; the other moves exceed the limits.
test.each([
  { edge: 'right', moves: [150, -400, 5000], widths: [350, 240, 900] },
  { edge: 'left', moves: [150, -5000, 400], widths: [250, 900, 240] },
] as const)(
  'dragging the $edge edge stays within the limits and reports the final width once',
  ({ edge, moves, widths }) => {
    const [onMove, onSettled] = [vi.fn(), vi.fn()];
    render(<ResizeHandle {...{ edge, onMove, onSettled }} label="宽度" width={300} limits={() => LIMITS} />);
    const handle = screen.getByRole('separator', { name: '宽度' });
    fireEvent.pointerDown(handle, { pointerId: 1, button: 0, clientX: 100 });
    // Another pointer must not affect the drag.
    fireEvent.pointerMove(window, { pointerId: 2, clientX: 600 });
    for (const clientX of moves) fireEvent.pointerMove(window, { pointerId: 1, clientX });
    fireEvent.pointerUp(window, { pointerId: 1 });
    // After the release, the listeners are gone, so this move adds no width.
    fireEvent.pointerMove(window, { pointerId: 1, clientX: 700 });
    expect(onMove.mock.calls.map(([width]) => width as number)).toEqual(widths);
    expect(onSettled.mock.calls).toEqual([[widths[2]]]);

    // The `width` prop is still 300, so one step of 20 gives 320 or 280.
    fireEvent.keyDown(handle, { key: 'ArrowRight' });
    expect(onSettled).toHaveBeenLastCalledWith(edge === 'right' ? 320 : 280);
  },
);

test('sets the width of the panel while its edge is dragged', () => {
  render(
    <aside>
      <PanelEdge width={300} limits={() => LIMITS} onSettled={vi.fn()} />
    </aside>,
  );
  const handle = screen.getByRole('separator', { name: '调整面板宽度' });
  fireEvent.pointerDown(handle, { pointerId: 1, button: 0, clientX: 100 });
  // 50 px to the left widens the panel from 300 to 350.
  fireEvent.pointerMove(window, { pointerId: 1, clientX: 50 });
  expect(screen.getByRole('complementary').style.width).toBe('350px');
});
