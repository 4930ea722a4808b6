import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { createCardFlow } from './card-flow';
import type { Part } from './types';

const service = testService({ as: 'complete' });

test('cards whose user signs out during their upload do not become a task of the next one', async () => {
  const file = new File(['x'], '名片.png', { type: 'image/png' });
  const images = [{ uri: 'blob:1', fileName: file.name, type: file.type, fileSize: 1, file }];
  let userId = 'one';
  const flow = createCardFlow({
    get: () => ({ images, note: '', cardStage: null, tokenFor: () => 'token' }),
    set: () => undefined,
    around: { userId: () => userId },
    isShown: () => true,
  } as unknown as Part);
  const reading = flow.recognizeCardImages();
  userId = 'two';
  await reading;
  expect(service.sent('POST /background-check/tasks')).toEqual([]);
});
