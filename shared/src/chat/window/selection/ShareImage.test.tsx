import { render, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { captureShareImageStack } from '@/platform/capture';
import { ClientStores } from '@/testing/client-stores';
import { testService } from '../../../../../service/testing';
import { ShareImage } from './ShareImage';

const draw = vi.hoisted(() => vi.fn<() => Promise<{ svg: string }>>());
vi.mock('mermaid', () => ({ default: { initialize: vi.fn(), render: draw } }));
vi.mock('@/platform/capture', async (original) => ({
  ...(await original<object>()),
  captureShareImageStack: vi.fn<typeof captureShareImageStack>(),
}));
testService({ as: 'complete' });

test('captures an image of a chat after its diagrams have been rendered', async () => {
  draw.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 600));
    return { svg: '<svg id="drawn"></svg>' };
  });
  let hasDrawing = false;
  vi.mocked(captureShareImageStack).mockImplementation(async () => {
    hasDrawing = document.querySelector('#drawn') !== null;
    return 'data:image/png;base64,AA==';
  });
  const message = '```mermaid\ngraph LR\nA --> B\n```';
  render(<ShareImage messages={[{ id: 2, chat_id: 101, type: 'SYSTEM', message }]} onEnd={() => {}} />, {
    wrapper: ClientStores,
  });
  await waitFor(() => expect(captureShareImageStack).toHaveBeenCalled());
  expect(hasDrawing).toBe(true);
});
