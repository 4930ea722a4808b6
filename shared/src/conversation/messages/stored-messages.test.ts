import { expect, test } from 'vitest';
import type { ChatMessage } from '../types';
import { StoredMessages } from './stored-messages';

const CHAT = 5;
const waiting: ChatMessage = { id: 'w', type: 'USER', message: '找客户', waiting: true };
const accepted: ChatMessage = { id: 3, type: 'USER', message: '找客户' };

test('a message of another window that is read while this one saves stays on the device', async () => {
  await new StoredMessages().saveMessagesToStorage(CHAT, [{ ...waiting, id: 'other' }]);
  const stored = new StoredMessages();
  const reading = stored.getMessagesFromStorageAsync(CHAT).then((read) => stored.noteShown(read ?? []));
  await Promise.all([reading, stored.saveMessagesToStorage(CHAT, [waiting])]);
  const restored = await new StoredMessages().getMessagesFromStorageAsync(CHAT);
  expect(restored?.map(({ id }) => id).toSorted()).toEqual(['other', 'w']);
});

test('a message that is accepted while it is being stored is not restored as unsent', async () => {
  for (let steps = 0; steps < 40; steps++) {
    localStorage.clear();
    const stored = new StoredMessages();
    void stored.saveMessagesToStorage(CHAT, [waiting]);
    for (let step = 0; step < steps; step++) await Promise.resolve();
    await stored.saveMessagesToStorage(CHAT, [accepted]);
    const restored = await new StoredMessages().getMessagesFromStorageAsync(CHAT);
    expect(restored, `accepted after ${steps} steps`).toMatchObject([{ id: 3 }]);
  }
});
