import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { GeneralSideSheet } from './GeneralSideSheet';

beforeEach(() => void vi.useFakeTimers());

const advance = (time: number) => act(() => void vi.advanceTimersByTime(time));

function Page() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        条件
      </button>
      <GeneralSideSheet visible={open} onClose={() => setOpen(false)}>
        <input aria-label="行业" />
      </GeneralSideSheet>
    </>
  );
}

it('restores the focus immediately on closing, and can be reopened while it slides out', () => {
  render(<Page />);
  const trigger = screen.getByText('条件');
  trigger.focus();
  fireEvent.click(trigger);
  expect(document.activeElement).toBe(screen.getByLabelText('行业'));
  // The second click of a double-click hits the backdrop.
  fireEvent.click(screen.getByTestId('sheet-backdrop'));
  advance(320);
  expect(document.activeElement).toBe(screen.getByLabelText('行业'));

  fireEvent.click(screen.getByTestId('sheet-backdrop'));
  expect(document.activeElement).toBe(trigger);
  advance(200);
  fireEvent.click(trigger);
  advance(400);
  expect(document.activeElement).toBe(screen.getByLabelText('行业'));

  fireEvent.click(screen.getByTestId('sheet-backdrop'));
  advance(280);
  expect(screen.queryByRole('dialog')).toBeNull();
});
