import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { versions } from '../../../../service/shell/seed';
import { compareVersions } from '@/platform/compare-versions';
import { formatBytes, formatSpeed } from './format-progress';
import { useWebVersionUpdate, WEB_VERSION_POLL_INTERVAL_MS } from './use-web-version-update';
import { readWebVersionItems, selectNewerWebVersion } from './web-version';

it.each([
  ['1.10.0', '1.9.9', 1],
  ['1.5', '1.5.0', 0],
  ['1.5.0-beta', '1.5.0', 0],
  ['v2', '1', -1],
  ['1.4.23.2', '1.4.23', 1],
])('compares %s with %s: %i', (one, other, result) => expect(compareVersions(one, other)).toBe(result));

it.each([
  ['1.0', null, 4],
  ['1.0', ' 1.2 ', 4],
  ['1.3', null, null],
  ['1.0', '1.3', null],
  [' ', null, null],
])('with %j running and %j dismissed offers item %j', (running, dismissed, id) => {
  const items = [
    { id: 1, version: '1.2' },
    { id: 4, version: ' 1.3 ' },
    { id: 3, version: '1.3.0' },
    { id: 9, version: ' ' },
    null,
    { id: 8 },
  ];
  const read = readWebVersionItems({ data: { items } });
  expect(read).toHaveLength(3);
  expect(selectNewerWebVersion(running, read, dismissed)?.id ?? null).toBe(id);
});

it.each([
  [undefined, '0 B', '0 B/s'],
  [1023.4, '1023.4 B', '1023 B/s'],
  [1536, '1.5 KB', '1.5 KB/s'],
  [5.25 * 1024 ** 2, '5.25 MB', '5.25 MB/s'],
  [2 * 1024 ** 3, '2.00 GB', '2048.00 MB/s'],
])('formats %s bytes', (bytes, size, speed) =>
  expect([formatBytes(bytes), formatSpeed(bytes)]).toEqual([size, speed]),
);

const service = testService({
  seed: (world) => {
    world.get(versions).unshift({ id: 9, version: '1.10.0', created_at: '', changelog: '- 更快' });
  },
});

const nextCheck = () => act(() => vi.advanceTimersByTimeAsync(WEB_VERSION_POLL_INTERVAL_MS));

it('offers a newer web client, even during an outage, but not again after it was dismissed', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const { result, unmount } = renderHook(useWebVersionUpdate);
  await waitFor(() =>
    expect(result.current.update).toMatchObject({ version: '1.10.0', changelog: '- 更快' }),
  );
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ path: '/app-version', offline: true, times: 1 });
  await nextCheck();
  expect(result.current.update).not.toBeNull();
  act(() => result.current.dismiss());
  await nextCheck();
  expect(result.current.update).toBeNull();
  unmount();
  const requestCount = service.requests.length;
  await nextCheck();
  expect(service.requests).toHaveLength(requestCount);
});
