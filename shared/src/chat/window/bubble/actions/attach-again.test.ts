import { expect, test } from 'vitest';
import { createAttachmentStore } from '../../../attachments/attachment-store';
import { toMessageFile } from '../../../attachments/attachment';
import { attachAgain } from './attach-again';

const upload = (name: string) => ({
  key: `chat-image/u/105/${name}`,
  mime_type: 'image/png',
  origin_file_name: name,
  size_bytes: 4,
});
const report = { source: 'report', key: 'files/a.md', file_id: 7, origin_file_name: '报告.md' };

test('a question that is edited again brings its own uploads, in place of those of the last one', () => {
  const store = createAttachmentStore(() => ({ userId: 'u', chatId: 105 }));
  store.getState().show('105');
  const waiting = () => store.getState().attachments.map(toMessageFile);

  attachAgain(store, [upload('图纸.png'), report], '105');
  attachAgain(store, [upload('图纸.png'), report], '105');
  expect(waiting()).toEqual([upload('图纸.png')]);
  const [entry] = store.getState().take();
  if (entry) store.getState().giveBack([{ ...entry, key: 'own', displayName: '新选的.png' }], '105');
  attachAgain(store, [upload('样品.png')], '105');
  attachAgain(store, [], '105');
  expect(waiting().map(({ origin_file_name }) => origin_file_name)).toEqual(['新选的.png']);
});
