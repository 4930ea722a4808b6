import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { useAddSite } from './use-add-site';

const service = testService({ as: 'complete' });

it('counts a site as added after a lost response if the service lists it', async () => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  const [onClose, onChanged] = [vi.fn(), vi.fn()];
  const view = renderHook(() => useAddSite({ sites: [], maxSites: 5 }, onClose, onChanged, vi.fn()));
  const press = () => act(async () => view.result.current.onSubmit('https://new.lance.example'));
  service.faults.add({ path: '/kb/sites', method: 'POST', offline: true, times: 1 });
  await press();
  await vi.waitFor(() => expect(view.result.current.error).toBeTruthy());
  service.faults.add({ path: '/kb/sites', method: 'POST', cutAfter: 0, times: 1 });
  await press();
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onChanged).toHaveBeenCalledOnce();
});
