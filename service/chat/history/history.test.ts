import { expect, test } from 'vitest';
import { createService } from '../../core/service';
import { files } from '../../files/seed';
import { companies } from '../../prospects/seed';
import { messagesOf } from '../message-store';
import { chats } from '../seed';

test('every seeded chat matches its entry in the chat list', () => {
  const { world } = createService();
  const ids: number[] = [];
  for (const chat of world.get(chats)) {
    const messages = messagesOf(world, chat.id);
    ids.push(...messages.map(({ id }) => id));
    const cards = messages
      .flatMap(({ actions = [] }) => actions.map((action) => JSON.parse(action).card?.id))
      .filter(Boolean);
    const listed = world
      .get(companies)
      .filter(({ chat_card_ids }) => chat_card_ids.some((id) => cards.includes(id)));
    const reports = world
      .get(files)
      .filter(({ chat_id, source }) => chat_id === chat.id && source === 'report');
    expect([chat.name, listed.length, reports.length]).toEqual([
      chat.name,
      chat.prospect_company_count,
      chat.report_count,
    ]);
    const last = messages.at(-1);
    const hasOpenQuestion = last?.interrupts?.some((interrupt) => !interrupt?.resume_value);
    expect(hasOpenQuestion || last?.message.startsWith(chat.latest_message), chat.name).toBe(true);
  }
  expect(new Set(ids).size).toBe(ids.length);
});
