import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useNavigationContext } from '@/navigation/navigation-context';
import { suspendAutoOpen } from '@/platform/auto-open';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { ChatPromoActions } from './ChatPromoActions';

testService({ as: 'complete' });
beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(100);
});

const ALL = { showMembership: true, showInvite: false, showSurvey: true, showQr: true };
function Chat({ hasTour, isAnswering }: { hasTour?: boolean; isAnswering?: boolean }) {
  useAutoPopupSlot('walkit', Boolean(hasTour));
  const write = useNavigationContext((state) => state.setChatInput);
  return (
    <>
      <input onChange={({ target }) => write(target.value)} />
      {isAnswering ? <button type="button" aria-label="停止" /> : null}
      <ChatPromoActions contentAreaWidth={1319} promotions={ALL} bottomBase={32} />
    </>
  );
}
const isOpen = () => screen.queryByRole('button', { name: '立即开启企业档案' })?.closest('[inert]') === null;
const wait = () => act(() => vi.advanceTimersByTimeAsync(10_000));

it('expands the announcement once automatically, but not during a tour, an answer or an upload', async () => {
  const first = render(<Chat hasTour />, { wrapper: ClientStores });
  await wait();
  expect(isOpen()).toBe(false);
  first.rerender(<Chat isAnswering />);
  await wait();
  expect(isOpen()).toBe(false);
  first.rerender(<Chat />);
  const finishUpload = suspendAutoOpen();
  await wait();
  expect(isOpen()).toBe(false);
  finishUpload();
  await wait();
  await waitFor(() => expect(isOpen()).toBe(true));
  // The expanded card covers the text box.
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '找' } });
  expect(isOpen()).toBe(false);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '' } });
  first.unmount();

  render(<Chat />, { wrapper: ClientStores });
  await wait();
  expect(isOpen()).toBe(false);
});
