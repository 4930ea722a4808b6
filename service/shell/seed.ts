import type { PushPreference } from '@/agents/calls/push-preferences';
import type { AppVersionItem } from '@/navigation/types';
import { ACCOUNTS } from '../account/seed';
import { defineData, MINUTE, type SeedContext, type World } from '../core';
import messages from './inbox.json?raw';
import type { FavoriteGroup, Feedback, InboxMessage, PointsNotice, SystemNotice } from './records';
import samples from './samples.json?raw';

const NEW_MESSAGE = {
  category: 'outreach',
  approval_state: null,
  is_read: false,
  notified: false,
  agent_id: null,
  agent_avatar_url: null,
  deep_link: null,
  payload: {},
} as const;

type NewMessage = Pick<InboxMessage, 'user_id' | 'event_key' | 'title' | 'body'> & Partial<InboxMessage>;

export const inbox = defineData('inbox', ({ read }): InboxMessage[] =>
  (read(messages) as (NewMessage & { created_at: string })[]).map((message, index) => ({
    ...NEW_MESSAGE,
    id: 901 + index,
    notified: true,
    ...message,
    user_id: ACCOUNTS.complete.user_id,
  })),
);

/** Adds a message to the user's message centre. */
export function sendMessage(world: World, more: NewMessage): InboxMessage {
  const message = { ...NEW_MESSAGE, id: world.nextId('inbox'), created_at: world.time(), ...more };
  world.get(inbox).unshift(message);
  return message;
}

const readSamples = ({ read }: SeedContext) =>
  read(samples) as { notices: SystemNotice[]; favorites: FavoriteGroup[]; versions: AppVersionItem[] };

/** Every user sees the notice until it is read; only `newcomer` has not read it. */
export const systemNotices = defineData('system-notices', (seeding): SystemNotice[] => {
  const ids = Object.values(ACCOUNTS).map(({ user_id }) => user_id);
  const read_by = ids.filter((id) => id !== ACCOUNTS.newcomer.user_id);
  return readSamples(seeding).notices.map((notice) => ({ ...notice, read_by }));
});

export const pointsNotices = defineData('points-notices', ({ ago }): PointsNotice[] => [
  { id: 41, user_id: ACCOUNTS.newcomer.user_id, type: 'free', created_at: ago(MINUTE) },
]);

export const favorites = defineData('favorite-groups', (seeding) => readSamples(seeding).favorites);

export const feedbacks = defineData('feedbacks', (): Feedback[] => []);

/** Feedback prompts that a user has dismissed, as "user scene". */
export const dismissedScenes = defineData('dismissed-feedback', (): string[] => []);

type PushPreferences = Record<PushPreference, boolean>;
export const ALL_PUSH_ON: PushPreferences = { agent_schedule_result_enabled: true };
/** By user, once he has changed one. */
export const pushPreferences = defineData('push-preferences', (): Record<string, PushPreferences> => ({}));

export const versions = defineData('app-versions', (seeding) =>
  readSamples(seeding).versions.map((one) => ({ ...one, created_at: one.created_at.slice(0, 10) })),
);
