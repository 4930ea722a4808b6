import { historyOf } from '../chat/history/build';
import { chats } from '../chat/seed';
import { part } from '../core/world';
import type { ProspectCompany } from './records';

/** Everything that the seeded conversations found. */
export const companies = part('prospect-companies', ({ world }): ProspectCompany[] =>
  world
    .get(chats)
    .filter(({ id }) => id < 10_000)
    .flatMap((chat) => historyOf(chat).companies),
);
