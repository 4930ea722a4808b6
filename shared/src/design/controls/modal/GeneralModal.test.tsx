import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { trackClicks } from '../../overlay/repeated-click';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';

const draw = (props: Partial<GeneralModalProps>) => {
  const onClose = vi.fn<() => void>();
  const element = (more: Partial<GeneralModalProps> = {}) => (
    <GeneralModal visible onClose={onClose} title="标题" {...props} {...more} />
  );
  const { rerender } = render(element());
  return { onClose, redraw: (more: Partial<GeneralModalProps>) => rerender(element(more)) };
};
const pressBackdrop = () => fireEvent.click(screen.getByTestId('modal-backdrop'));

it('ignores backdrop presses shortly after opening', () => {
  vi.useFakeTimers();
  const { onClose, redraw } = draw({ suppressInitialBackdropPressMs: 320 });
  vi.advanceTimersByTime(400);
  redraw({ visible: false });
  redraw({ visible: true });
  vi.advanceTimersByTime(100);
  pressBackdrop();
  expect(onClose).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  pressBackdrop();
  expect(onClose).toHaveBeenCalledOnce();
});

it('keeps the focus in its field when the second click hits the backdrop', async () => {
  draw({ formContent: <input aria-label="名称" /> });
  await userEvent.click(screen.getByTestId('modal-backdrop'));
  await userEvent.keyboard('灯');
  expect(screen.getByLabelText('名称')).toHaveProperty('value', '灯');
});

it('cannot be dismissed when it is not closable', () => {
  const { onClose } = draw({ closable: false, suppressInitialBackdropPressMs: 0 });
  pressBackdrop();
  fireEvent.keyDown(document.body, { key: 'Escape' });
  fireEvent.keyUp(document.body, { key: 'Escape' });
  expect(onClose).not.toHaveBeenCalled();
  expect(screen.queryByLabelText('关闭弹窗')).toBeNull();
  fireEvent.click(screen.getByText('取消'));
  expect(onClose).toHaveBeenCalledOnce();
});

it('shows formContent only for type "form", and does not close by itself after confirming', () => {
  const onConfirm = vi.fn<() => void>();
  const { onClose, redraw } = draw({ type: 'confirm', formContent: '表单', onConfirm });
  expect(screen.queryByText('表单')).toBeNull();
  fireEvent.click(screen.getByText('确认'));
  expect([onConfirm.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 0]);
  redraw({ confirmDisabled: true });
  fireEvent.click(screen.getByText('确认'));
  expect(onConfirm).toHaveBeenCalledOnce();
});

it.each([
  [90, true, 0],
  [110, true, 1],
  [110, false, 0],
])('a sheet dragged down by %i px (closable: %s) calls onClose %i times', (distance, closable, times) => {
  const { onClose } = draw({ fromBottom: true, closable });
  const grip = screen.getByRole('dialog').firstElementChild as Element;
  fireEvent.pointerDown(grip, { clientY: 100 });
  fireEvent.pointerMove(grip, { clientY: 100 + distance });
  fireEvent.pointerUp(grip, { clientY: 100 + distance });
  expect(onClose).toHaveBeenCalledTimes(times);
  expect(screen.getByRole('dialog').style.translate).toBe('');
});

it('ignores that the click which opened it is repeated', () => {
  trackClicks();
  fireEvent.click(document.body, { detail: 1, clientX: 200 });
  const onConfirm = vi.fn<() => void>();
  const { onClose } = draw({ onConfirm });
  fireEvent.click(screen.getByText('确认'), { detail: 2 });
  fireEvent.click(screen.getByTestId('modal-backdrop'), { detail: 2 });
  fireEvent.click(screen.getByText('确认'), { detail: 1, clientX: 203 });
  expect([onConfirm.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 0]);
  fireEvent.click(screen.getByText('确认'), { detail: 1 });
  expect(onConfirm).toHaveBeenCalledOnce();
});

it('accepts a click at the place of an earlier one if a key has opened it', () => {
  trackClicks();
  fireEvent.click(document.body, { detail: 1 });
  fireEvent.keyDown(document.body, { key: 'Enter' });
  const onConfirm = vi.fn<() => void>();
  draw({ onConfirm });
  fireEvent.click(screen.getByText('确认'), { detail: 1 });
  expect(onConfirm).toHaveBeenCalledOnce();
});

it.each([
  [{ 'data-continues-click': true }, 0],
  [{ role: 'radio' }, 800],
])('accepts a second click on a button with %o after %i ms, but no double click', (attributes, delay) => {
  vi.useFakeTimers();
  trackClicks();
  fireEvent.click(document.body, { detail: 1 });
  const choose = vi.fn<() => void>();
  draw({ formContent: <button {...attributes} onClick={choose} aria-label="5 家" /> });
  fireEvent.click(screen.getByLabelText('5 家'), { detail: 2 });
  expect(choose).not.toHaveBeenCalled();
  vi.advanceTimersByTime(delay);
  fireEvent.click(screen.getByLabelText('5 家'), { detail: 1 });
  expect(choose).toHaveBeenCalledOnce();
});
