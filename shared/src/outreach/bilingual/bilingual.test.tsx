import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { testService } from '../../../../service/testing';
import {
  bilingualCache,
  bilingualNeedsTranslation,
  BILINGUAL_CACHE_LIMIT,
  hashBilingualTexts,
  rememberTranslations,
} from './translations';
import { useOutreachBilingual } from './use-bilingual';

const service = testService({ as: 'complete' });
const asked = () => service.sent('POST /outreach/translate').length;
beforeEach(() => {
  bilingualCache.clear();
  vi.spyOn(console, 'error').mockReturnValue();
});

const draw = (texts: string[]) =>
  renderHook(({ shown }) => useOutreachBilingual(shown), { initialProps: { shown: texts } });

test('texts are named by their content', () => {
  expect([['abc'], [], ['']].map(hashBilingualTexts)).toEqual(['3:3772q3', '0:45h', '0:45h']);
});

test('the oldest translations make room', () => {
  for (let at = 0; at <= BILINGUAL_CACHE_LIMIT; at += 1) rememberTranslations(String(at), []);
  expect([bilingualCache.has('0'), bilingualCache.has('1'), bilingualCache.size]).toEqual([false, true, 80]);
});

test('a mail is translated once, for every place that shows it', async () => {
  const { result } = draw(['询价', 'Best regards']);
  act(() => result.current.showTarget());
  expect(result.current.loading).toBe(true);
  await waitFor(() => expect(result.current.rows).toEqual(['询价', '此致']));

  const other = draw(['询价', 'Best regards']).result;
  expect(other.current.mode).toBe('source');
  act(() => other.current.showTarget());
  expect(other.current.rows).toEqual(['询价', '此致']);
  expect(asked()).toBe(1);
});

test.each(['Добрый день', 'مرحبا', '안녕하세요', 'こんにちは', 'Hello', '报价 FOB'])(
  '"%s" can be translated',
  (text) => expect(bilingualNeedsTranslation(text)).toBe(true),
);

test('Chinese is not sent to be translated', () => {
  const { result } = draw(['询价：20 台，3.5 万美元', '']);
  act(() => result.current.showTarget());
  expect([result.current.translatable, result.current.loading]).toEqual([false, false]);
});

test('a failure says so and can be tried again; an answer for other texts is dropped', async () => {
  render(<ToastComponent />);
  service.faults.add({ path: '/outreach/translate', status: 500, times: 1 });
  const { result, rerender } = draw(['Hello']);
  act(() => result.current.showTarget());
  expect(await screen.findByText(/翻译失败|服务/)).toBeTruthy();
  await waitFor(() => expect([result.current.mode, result.current.loading]).toEqual(['source', false]));

  act(() => result.current.showTarget());
  rerender({ shown: ['Other'] });
  expect(result.current.loading).toBe(false);
  await waitFor(() => expect(asked()).toBe(2));
  await act(() => new Promise((done) => setTimeout(done, 20)));
  expect([result.current.mode, result.current.rows, bilingualCache.size]).toEqual(['source', ['Other'], 0]);
});
