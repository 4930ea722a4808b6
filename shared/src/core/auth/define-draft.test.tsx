import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { AuthProvider, createAuthStore } from './index';
import { defineDraft } from './define-draft';

interface Note {
  text: string;
  code: string;
}
/** Simulates a newly started client with an open form. */
async function start(userId: string) {
  const useNoteDraft = defineDraft<Note>('note', ({ text }) => (text ? { text, code: '' } : null));
  const store = createAuthStore();
  const signIn = (id: string) =>
    store.setState({ authData: { userId: id, accessToken: '', refreshToken: '', expiresAt: new Date() } });
  signIn(userId);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthProvider store={store}>{children}</AuthProvider>
  );
  const { result } = renderHook(() => useNoteDraft(7), { wrapper });
  await waitFor(() => expect(result.current.isLoaded).toBe(true));
  return {
    note: () => result.current.value,
    write: (text: string) => act(() => result.current.save({ text, code: '1234' })),
    drop: () => act(() => result.current.discard()),
    signIn: (id: string) => act(() => signIn(id)),
    close: () => window.dispatchEvent(new Event('pagehide')),
  };
}

test('restores a draft after a restart, only for its author and without secrets, until it is discarded', async () => {
  const first = await start('ann');
  first.write('太贵');
  first.write('太贵了');
  expect(first.note()).toEqual({ text: '太贵了', code: '1234' });
  first.signIn('ben');
  expect(first.note()).toBeUndefined();
  first.close();

  expect((await start('ben')).note()).toBeUndefined();
  const second = await start('ann');
  expect(second.note()).toEqual({ text: '太贵了', code: '' });
  second.drop();
  second.close();
  expect((await start('ann')).note()).toBeUndefined();
});

test('keeps drafts for as long as the client is closed, and whatever date the device has', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const first = await start('eva');
  first.write('太贵了');
  first.close();
  for (const date of ['2126-01-01', '1970-01-02']) {
    vi.setSystemTime(date);
    expect((await start('eva')).note()?.text).toBe('太贵了');
  }
});
