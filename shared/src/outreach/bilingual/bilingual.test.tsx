import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { testService } from '../../../../service/testing';
import {
  bilingualCache,
  bilingualNeedsTranslation,
  BILINGUAL_CACHE_LIMIT,
  hashBilingualTexts,
  cacheTranslations,
} from './translations';
import { useOutreachBilingual } from './use-bilingual';

const service = testService({ as: 'complete' });
const countRequests = () => service.sent('POST /outreach/translate').length;
beforeEach(() => {
  bilingualCache.clear();
  vi.spyOn(console, 'error').mockReturnValue();
});

const renderBilingual = (texts: string[]) =>
  renderHook((props) => useOutreachBilingual(props.texts), { initialProps: { texts } });

test('hashes texts by their content', () => {
  expect([['abc'], [], ['']].map(hashBilingualTexts)).toEqual(['3:3772q3', '0:45h', '0:45h']);
});

test('evicts the oldest translation from a full cache', () => {
  for (let index = 0; index <= BILINGUAL_CACHE_LIMIT; index += 1) cacheTranslations(String(index), []);
  expect([bilingualCache.has('0'), bilingualCache.has('1'), bilingualCache.size]).toEqual([false, true, 80]);
});

test('translates a mail once for all components that show it', async () => {
  const { result } = renderBilingual(['询价', 'Best regards']);
  act(() => result.current.showTranslation());
  expect(result.current.loading).toBe(true);
  await waitFor(() => expect(result.current.rows).toEqual(['询价', '此致']));

  const other = renderBilingual(['询价', 'Best regards']).result;
  expect(other.current.isTranslated).toBe(false);
  act(() => other.current.showTranslation());
  expect(other.current.rows).toEqual(['询价', '此致']);
  expect(countRequests()).toBe(1);
});

test.each(['Добрый день', 'مرحبا', '안녕하세요', 'こんにちは', 'Hello', '报价 FOB'])(
  '"%s" can be translated',
  (text) => expect(bilingualNeedsTranslation(text)).toBe(true),
);

test('does not translate Chinese', () => {
  const { result } = renderBilingual(['询价：20 台，3.5 万美元', '']);
  act(() => result.current.showTranslation());
  expect([result.current.translatable, result.current.loading]).toEqual([false, false]);
});

test('shows a failure and allows a retry; ignores a response for previous texts', async () => {
  render(<ToastComponent />);
  service.faults.add({ path: '/outreach/translate', status: 500, times: 1 });
  const { result, rerender } = renderBilingual(['Hello']);
  act(() => result.current.showTranslation());
  expect(await screen.findByText(/翻译失败|服务/)).toBeTruthy();
  await waitFor(() => expect([result.current.isTranslated, result.current.loading]).toEqual([false, false]));

  act(() => result.current.showTranslation());
  rerender({ texts: ['Other'] });
  expect(result.current.loading).toBe(false);
  await waitFor(() => expect(countRequests()).toBe(2));
  await act(() => new Promise((done) => setTimeout(done, 20)));
  expect([result.current.isTranslated, result.current.rows, bilingualCache.size]).toEqual([
    false,
    ['Other'],
    0,
  ]);
});
