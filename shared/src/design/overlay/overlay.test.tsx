import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState, useSyncExternalStore } from 'react';
import { expect, it, vi } from 'vitest';
import { Toast, ToastComponent } from '@/platform/toast';
import { GeneralModal } from '../controls/modal/GeneralModal';
import { GeneralPressable } from '../controls/pressable/GeneralPressable';
import { hasOpenOverlay, subscribeToOverlays } from './overlay-stack';
import { OverlayPortal } from './OverlayPortal';
import { useAutoOpen } from './useAutoOpen';
import { useOverlay } from './useOverlay';
import { setComposingField } from '../controls/input/composition';
import { runAfterTyping, trackFieldPresses } from './typing';

trackFieldPresses();

function List({ onEscape }: { onEscape: () => void }) {
  useOverlay({ open: true, kind: 'list', onEscape });
  return (
    <OverlayPortal layer="popover">
      <input aria-label="列表搜索" />
    </OverlayPortal>
  );
}

function Page({ onClose }: { onClose: () => void }) {
  const [dialog, setDialog] = useState(false);
  const [list, setList] = useState(false);
  return (
    <>
      <GeneralPressable onPress={() => setDialog(true)}>打开</GeneralPressable>
      <input aria-label="聊天" />
      <GeneralModal
        visible={dialog}
        title="新建分组"
        onClose={() => {
          onClose();
          setDialog(false);
        }}
        formContent={
          <>
            <input aria-label="名称" />
            <GeneralPressable onPress={() => setList(true)}>选择</GeneralPressable>
            {list ? <List onEscape={() => setList(false)} /> : null}
          </>
        }
      />
    </>
  );
}

const LinkedPage = ({ visible }: { visible: boolean }) => (
  <main tabIndex={-1}>
    <GeneralModal visible={visible} title="配置" onClose={() => {}} formContent={<input />} />
    <button type="button">跳转</button>
  </main>
);
it('a closed dialog that a link had opened leaves the focus to the page, not to its last control', () => {
  const { rerender } = render(<LinkedPage visible />);
  rerender(<LinkedPage visible={false} />);
  expect(document.activeElement?.localName).toBe('main');
});

it('traps the focus in the dialog, closes only the topmost overlay on Escape, and restores the focus', async () => {
  const user = userEvent.setup();
  const onClose = vi.fn<() => void>();
  render(<Page onClose={onClose} />);
  await user.tab();
  await user.keyboard('{Enter}');
  expect(screen.getByRole('dialog', { name: '新建分组' })).toBeTruthy();
  const name = screen.getByLabelText('名称');
  expect(document.activeElement).toBe(name);

  // The page behind tries to take the focus while the dialog is open.
  act(() => screen.getByLabelText('聊天').focus());
  expect(document.activeElement).toBe(name);

  await user.tab({ shift: true });
  await user.tab({ shift: true });
  expect(document.activeElement?.textContent).toBe('确认');
  await user.tab();
  expect(document.activeElement?.getAttribute('aria-label')).toBe('关闭弹窗');

  // Escape closes only the list; its keyup must not reach the dialog.
  await user.click(screen.getByText('选择'));
  act(() => screen.getByLabelText('列表搜索').focus());
  expect(document.activeElement).toBe(screen.getByLabelText('列表搜索'));
  await user.keyboard('{Escape}');
  expect(screen.queryByLabelText('列表搜索')).toBeNull();
  expect(onClose).not.toHaveBeenCalled();

  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
  expect(document.activeElement).toBe(screen.getByText('打开'));
});

it('a toast that was shown before the dialog opened can take the focus', () => {
  render(<ToastComponent />);
  act(() => Toast.show({ type: 'info', text1: '已填入' }));
  render(<GeneralModal visible onClose={() => {}} formContent={<input />} />);
  const toast = screen.getByText('已填入');
  act(() => toast.focus());
  expect(document.activeElement).toBe(toast);
});

it('ignores Escape during a composition and when a control handles it', () => {
  const onClose = vi.fn<() => void>();
  render(<GeneralModal visible onClose={onClose} formContent={<input aria-label="名称" />} />);
  const field = screen.getByLabelText('名称');
  const escape = (down: KeyboardEventInit) => {
    fireEvent.keyDown(field, { key: 'Escape', ...down });
    fireEvent.keyUp(field, { key: 'Escape' });
  };
  escape({ isComposing: true });
  field.addEventListener('keydown', (event) => event.preventDefault(), { once: true });
  escape({});
  expect(onClose).not.toHaveBeenCalled();
  escape({});
  expect(onClose).toHaveBeenCalledOnce();
});

const height = (text: string) => screen.getByText(text).closest<HTMLElement>('[data-overlay]')?.style.zIndex;

it('puts later overlays on top, but never above toasts', () => {
  render(
    <>
      <OverlayPortal layer={1201}>pop-over</OverlayPortal>
      <OverlayPortal layer="tooltip">tooltip</OverlayPortal>
      <OverlayPortal layer="modal">dialog</OverlayPortal>
    </>,
  );
  expect(['pop-over', 'tooltip', 'dialog'].map(height)).toEqual(['1201', '10100', '1201']);
});

function Menu() {
  const [open, setOpen] = useState<'menu' | 'dialog' | null>(null);
  return (
    <>
      <GeneralPressable onPress={() => setOpen('menu')}>更多</GeneralPressable>
      <GeneralModal
        visible={open === 'menu'}
        onClose={() => setOpen(null)}
        showButton={false}
        formContent={<GeneralPressable onPress={() => setOpen('dialog')}>重命名</GeneralPressable>}
      />
      <GeneralModal visible={open === 'dialog'} onClose={() => setOpen(null)} title="重命名对话" />
    </>
  );
}

it('restores the focus to the trigger of the menu when the menu is gone', async () => {
  const user = userEvent.setup();
  render(<Menu />);
  await user.tab();
  await user.keyboard('{Enter}{Tab}{Enter}');
  expect(screen.getByRole('dialog', { name: '重命名对话' })).toBeTruthy();
  await user.keyboard('{Escape}');
  expect(document.activeElement).toBe(screen.getByText('更多'));
});

it('fades out an inert copy of a closed dialog and removes it', () => {
  const finished = new EventTarget();
  const animate = vi.fn<() => EventTarget>(() => finished);
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  Object.assign(HTMLElement.prototype, { animate });
  const { rerender } = render(<GeneralModal visible onClose={() => {}} title="删除对话" />);
  rerender(<GeneralModal visible={false} onClose={() => {}} title="删除对话" />);
  expect(screen.queryByRole('dialog', { hidden: true })).toBeNull();
  expect(screen.getByText('删除对话').closest('[aria-hidden=true]')).toBeTruthy();
  finished.dispatchEvent(new Event('finish'));
  expect(screen.queryByText('删除对话')).toBeNull();
  Reflect.deleteProperty(HTMLElement.prototype, 'animate');
  vi.unstubAllGlobals();
});

function Step({ onSkip }: { onSkip: () => void }) {
  useOverlay({ open: true, kind: 'guide', onEscape: onSkip });
  return <p>下一步</p>;
}
const Guide = (props: { onSkip: () => void }) =>
  useSyncExternalStore(subscribeToOverlays, hasOpenOverlay) ? null : <Step {...props} />;

it('a guide hides while a dialog is open', async () => {
  const user = userEvent.setup();
  const onSkip = vi.fn<() => void>();
  render(
    <>
      <Guide onSkip={onSkip} />
      <Page onClose={() => undefined} />
    </>,
  );
  await user.click(screen.getByText('打开'));
  expect(screen.queryByText('下一步')).toBeNull();
  await user.keyboard('{Escape}');
  expect(screen.getByText('下一步')).toBeTruthy();
  expect(onSkip).not.toHaveBeenCalled();
  await user.keyboard('{Escape}');
  expect(onSkip).toHaveBeenCalledOnce();
});

it('runAfterTyping waits until the user stops typing', () => {
  vi.useFakeTimers();
  render(<textarea defaultValue="给" />);
  const field = screen.getByRole('textbox');
  const open = vi.fn<() => void>();
  field.focus();
  runAfterTyping(open);
  for (const key of ['德', '国', '客', '户']) {
    vi.advanceTimersByTime(600);
    fireEvent.keyDown(field, { key });
  }
  // Choosing a candidate of the input method may take a while without key presses.
  setComposingField(field);
  vi.advanceTimersByTime(5000);
  expect(open).not.toHaveBeenCalled();
  setComposingField(null);
  vi.advanceTimersByTime(1000);
  fireEvent.keyDown(field, { key: '。' });
  vi.advanceTimersByTime(1000);
  expect(open).toHaveBeenCalledOnce();

  // After a press into an empty field, the user is about to type.
  fireEvent.change(field, { target: { value: '' } });
  fireEvent.pointerDown(field);
  runAfterTyping(open);
  vi.advanceTimersByTime(2500);
  expect(open).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(2500);
  expect(open).toHaveBeenCalledTimes(2);
});

const advance = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

const fetchSlowly = () => new Promise((done) => setTimeout(done, 5000));

function AutoOpening() {
  return useAutoOpen(true, fetchSlowly) ? <p>公告</p> : null;
}

it('an auto-opening dialog waits if the user starts typing while its code loads', async () => {
  vi.useFakeTimers();
  render(
    <>
      <textarea />
      <AutoOpening />
    </>,
  );
  const field = screen.getByRole('textbox');
  await advance(5400);
  // After a press into an empty field, the user is about to type.
  fireEvent.pointerDown(field);
  field.focus();
  await advance(2000);
  fireEvent.change(field, { target: { value: '找德国客户' } });
  await advance(5000);
  expect(screen.queryByText('公告')).toBeNull();
  field.blur();
  await advance(500);
  expect(screen.getByText('公告')).toBeTruthy();
});

it('an auto-opening dialog shows at once, before the user can press a field', async () => {
  vi.useFakeTimers();
  render(<AutoOpening />);
  await advance(5400);
  // Not in `act`, which would also finish a later render.
  vi.advanceTimersByTime(100);
  expect(screen.getByText('公告')).toBeTruthy();
});
