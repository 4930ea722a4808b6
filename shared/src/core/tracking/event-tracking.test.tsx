import { renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { EventTrackingProvider, useEventTracking } from './event-tracking';
import {
  hasSeenChatPromoLargeCardPreview,
  markChatPromoLargeCardPreviewSeen,
} from './promotion-preview-flag';

const service = testService();
const sent = () => service.sent('POST /event-tracking');

it('counts an element once however often it is rendered, also for guests', async () => {
  const { result } = renderHook(() => useEventTracking(), { wrapper: EventTrackingProvider });
  result.current.trackLayoutEvent('preset:1', 'first');
  result.current.trackLayoutEvent('preset:1', 'second');
  await waitFor(() => expect(sent()).toEqual([{ key: 'first', meta: null }]));
  result.current.resetLayoutDedupe();
  result.current.trackLayoutEvent('preset:1', 'third', { id: 1 });
  await waitFor(() => expect(sent()).toHaveLength(2));
});

it('stores for each user whether the preview was seen', async () => {
  await markChatPromoLargeCardPreviewSeen('a');
  localStorage.setItem('sw.chat.chat_promo_large_card_preview_knowledge_base_c', 'true');
  const seen = await Promise.all(['a', 'b', 'c'].map(hasSeenChatPromoLargeCardPreview));
  expect(seen).toEqual([true, false, false]);
});
