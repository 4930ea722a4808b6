import { act, render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ClientStores } from '@/testing/client-stores';
import { kbFiles } from '../../../../../service/knowledge-base/seed';
import { testService } from '../../../../../service/testing';
import { KbAssetImage } from './KbAssetImage';

const service = testService({ as: 'complete' });

test('reloads a failed image when the user returns to the window', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  Object.assign(URL, { createObjectURL: () => 'blob:picture', revokeObjectURL: () => undefined });
  const { path } = service.world.get(kbFiles).find(({ mime }) => mime.startsWith('image/'))!;
  const picture = (key: string) => <KbAssetImage key={key} path={path} alt="筒灯" />;
  const removeFault = service.faults.add({ path: '/kb/asset', status: 503 });
  const { rerender } = render(picture('first'), { wrapper: ClientStores });
  expect(await screen.findByText('［图片加载失败］筒灯')).toBeTruthy();
  removeFault();
  act(() => void window.dispatchEvent(new Event('focus')));
  await waitFor(() => expect(screen.getByAltText('筒灯')).toHaveProperty('src', 'blob:picture'));

  // The same picture elsewhere on the page is requested again.
  service.faults.add({ path: '/kb/asset', offline: true });
  rerender([picture('first'), picture('second')]);
  await waitFor(() => expect(console.error).toHaveBeenCalled());
  await act(async () => undefined);
  expect(screen.queryByText('［图片加载失败］筒灯')).toBeNull();
});
