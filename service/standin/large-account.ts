import { ACCOUNTS, type AccountName } from '../account/seed';
import { agents } from '../agents/seed';
import { chats } from '../chat/seed';
import { findOr404, HttpError, MINUTE, routes } from '../core';
import { addReport, files } from '../files/seed';
import { companies } from '../prospects/seed';
import { favorites } from '../shell/seed';

type Owned = { id: number; user_id: string; created_at?: string | null };

/** Controls that give an account thousands of records, for benchmarks. */
export default routes(({ root: { open: on } }) => {
  /** { "account": "complete", "chats": 2000, "files": 2000, "companies": 5000, "audiences": 300, "favourites": 2000 }: copies older than all others. */
  on.post('/standin/large-account', (call) => {
    const account = ACCOUNTS[(call.text('account') || 'complete') as AccountName];
    if (!account) throw new HttpError(400, '账号不存在');
    const grow = <Item extends Owned>(
      records: Item[],
      name: string,
      change: (copy: Item, time: string) => Partial<Item>,
      isCopied: (record: Item) => boolean = () => true,
    ): number => {
      const mine = records.filter((record) => record.user_id === account.user_id && isCopied(record));
      const missing = Math.max(0, call.number(name, 0) - mine.length);
      const oldest = Math.min(
        ...mine.map(({ created_at }) => Date.parse(created_at ?? '') || call.clock.now()),
      );
      for (let index = 0; index < missing; index += 1) {
        const copy = structuredClone(mine[index % mine.length] as Item);
        const created_at = new Date(oldest - (index + 1) * MINUTE).toISOString();
        records.push({
          ...copy,
          id: call.world.nextId(`large-${name}`) + 9_000_000,
          created_at,
          ...change(copy, created_at),
        });
      }
      return mine.length + missing;
    };
    return {
      chats: grow(call.world.get(chats), 'chats', (_, time) => ({
        is_pinned: false,
        last_message_created_at: time,
      })),
      files: grow(call.world.get(files), 'files', ({ key }) => ({
        key: `${key}.${call.world.nextId('key')}`,
      })),
      audiences: grow(
        call.world.get(agents),
        'audiences',
        () => ({}),
        ({ agent_type }) => agent_type === 'acquisition',
      ),
      favourites: grow(call.world.get(favorites), 'favourites', () => ({})),
      companies: grow(call.world.get(companies), 'companies', () => ({ chat_card_ids: [] })),
    };
  });
  /** { "key": "a/b/c.md", "chat": 101 }: a file that an answer has just made. */
  on.post('/standin/new-file', (call) => {
    const chat = findOr404(call.world.get(chats), call.number('chat', 101));
    addReport(call.world, chat, { key: call.text('key'), name: '报告', markdown: '#' });
    return {};
  });
});
