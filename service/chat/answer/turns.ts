import { endRun } from '../../agents/run-records';
import { defineData, type World } from '../../core';
import type { ChatRecord, FrameData, StoredMessage, TimedFrame, Turn } from '../records';
import { messagesOf } from '../message-store';
import { chats } from '../seed';
import { applyFrame } from './apply-frame';
import { applyOutcome } from './apply-outcome';

/** Answers in progress. */
const turns = defineData('chat-turns', (): Turn[] => []);
/** Factor on the pauses of new answers; tests and benchmarks lower it. */
export const answerPace = defineData('chat-tempo', () => ({ pace: 1 }));

export function beginTurn(world: World, chat_id: number, mid: number, frames: TimedFrame[]): Turn {
  const { pace } = world.get(answerPace);
  const now = world.clock.now();
  const previous = world.get(turns).at(-1)?.id ?? 0;
  const turn: Turn = {
    id: Math.max(now, previous + 1),
    chat_id,
    mid,
    started_at: now,
    frames: frames.map((frame) => ({ ...frame, at: Math.round(frame.at * pace) })),
    appliedCount: 0,
  };
  world.get(turns).push(turn);
  return turn;
}

export const eventId = (turn: Turn, count = turn.appliedCount): string => `${turn.id}-${count}`;

/** The chat's turn that has not ended yet. */
export const runningTurn = (world: World, chat_id: number): Turn | undefined =>
  world
    .get(turns)
    .find(
      (turn) =>
        turn.chat_id === chat_id && turn.frames.slice(turn.appliedCount).some(({ data }) => data['done']),
    );

/**
 * Applies all frames that are due to the stored message, and at least the first `atLeast` frames: frames
 * already sent must be stored even while the clock stands still.
 */
export function applyDueFrames(world: World, turn: Turn, atLeast = 0): void {
  const message = messagesOf(world, turn.chat_id).find(({ id }) => id === turn.mid);
  const chat = world.byId(chats, turn.chat_id);
  for (;;) {
    const frame = turn.frames[turn.appliedCount];
    if (!frame || (turn.appliedCount >= atLeast && turn.started_at + frame.at > world.clock.now())) break;
    turn.appliedCount += 1;
    const time = new Date(turn.started_at + frame.at).toISOString();
    if (message) applyFrame(message, frame, time);
    if (chat && frame.data.type === 'title') chat.name = String(frame.data.v);
    if (chat && frame.outcome) applyOutcome(world, chat, turn.mid, frame.outcome);
    if (chat && message && frame.data['done']) updateChatPreview(chat, message, time);
    if (frame.data['done']) endRun(world, turn.mid, time);
  }
  if (turn.appliedCount < turn.frames.length) return;
  world.set(
    turns,
    world.get(turns).filter((other) => other !== turn),
  );
}

export function updateTurns(world: World): void {
  for (const turn of world.get(turns)) applyDueFrames(world, turn);
}

function updateChatPreview(chat: ChatRecord, { message }: StoredMessage, time: string): void {
  const line = message.split('\n').find((text) => text.trim()) ?? '';
  Object.assign(chat, { last_message_created_at: time, updated_at: time });
  if (line) chat.latest_message = line.replaceAll(/[*#>`|]/g, '').trim();
}

/** Streams being read, so that they can be woken when their answer is stopped. */
const readers = new WeakMap<Turn, Set<AbortController>>();

const idOf = ({ v }: FrameData) => (v as { id?: number } | undefined)?.id;

/** Stops an answer; the message keeps its text so far. */
export function stopTurn(world: World, turn: Turn): void {
  const at = Math.max(0, world.clock.now() - turn.started_at);
  const { mid } = turn;
  const sentFrames = turn.frames.slice(0, turn.appliedCount).map(({ data }) => data);
  const isClosed = (list: FrameData) =>
    sentFrames.some((other) => other.type === 'chat_card_update' && idOf(other) === idOf(list));
  const openLists = sentFrames.filter((frame) => frame.type === 'chat_card' && !isClosed(frame));
  turn.frames.splice(
    turn.appliedCount,
    Infinity,
    ...openLists.map((list) => ({
      at,
      data: { ...list, type: 'chat_card_update', v: { ...(list.v as object), status: '已停止' } },
    })),
    { at, data: { type: 'stopped', mid } },
    { at, data: { done: true, mid } },
    { at, data: { close: true } },
  );
  // Open streams read the same `frames` array, so they continue with the new ending.
  readers.get(turn)?.forEach((reader) => reader.abort());
  applyDueFrames(world, turn);
}

/** Yields the answer's frames after the first `from`, each at its time. */
export async function* follow(world: World, turn: Turn, from: number, disconnected: AbortSignal) {
  const wake = new AbortController();
  const wakeUp = () => wake.abort();
  disconnected.addEventListener('abort', wakeUp);
  const all = readers.get(turn) ?? new Set();
  readers.set(turn, all.add(wake));
  try {
    let isClockFrozen = false;
    for (let count = from; ; count += 1) {
      const next = turn.frames[count];
      if (!next) return;
      const due = turn.started_at + next.at;
      if (!isClockFrozen && due > world.clock.now()) {
        await world.clock.until(due, wake.signal);
        // With a frozen test clock, waits resolve but time does not advance; send the rest at once.
        isClockFrozen = !wake.signal.aborted && due > world.clock.now();
      }
      if (disconnected.aborted) return;
      // The answer may have been stopped meanwhile, which replaces its frames.
      const frame = turn.frames[count];
      if (!frame) return;
      applyDueFrames(world, turn, count + 1);
      yield { id: eventId(turn, count + 1), data: frame.data };
    }
  } finally {
    all.delete(wake);
    disconnected.removeEventListener('abort', wakeUp);
  }
}
