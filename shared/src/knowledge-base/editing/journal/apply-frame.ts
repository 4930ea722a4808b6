import { trimmedText } from '@/platform/read-value';
import { recordOrUndefined } from '../../api/result';
import { streamFromSnapshot, applyStreamFrame } from './attempt-stream';
import { sameScope, applyCommit, applyPublished, updateCommitAnchor } from './commits';
import type { EditEvent, EditFrame, EditRecord, Fields, PublishedFrame } from './frames';
import type { EditCommit, EditDelta, EditJournal } from './journal';
import { markQuestionClosed, questionsFromRecords, applyQuestionFrame, withQuestionEvent } from './questions';
import {
  countIn,
  dataOf,
  eventOf,
  isMessage,
  KNOWN_EVENTS,
  messageOf,
  numberIn,
  seqOf,
  surfaceVisible,
  textIn,
  textOfContent,
} from './read-event';

/** Side effects of a frame. "resync": events are missing and a new snapshot is needed. */
type JournalEffect =
  | { type: 'resync' }
  | { type: 'refresh'; event: PublishedFrame }
  | { type: 'reset' }
  | { type: 'commit'; commit: EditCommit };
interface FrameResult {
  journal: EditJournal;
  effects: JournalEffect[];
}
const withoutEffects = (journal: EditJournal): FrameResult => ({ journal, effects: [] });

/** Applies a message of the service to the journal. */
export function applyFrame(journal: EditJournal, frame: EditFrame): FrameResult {
  switch (frame.type) {
    case 'snapshot':
      return { journal: applySnapshot(journal, frame), effects: [{ type: 'reset' }] };
    case 'event':
      return applyEvent(journal, recordOrUndefined(frame['event']));
    case 'assistant-stream':
      return withoutEffects({
        ...journal,
        stream: applyStreamFrame(journal.stream, recordOrUndefined(frame['frame']) ?? {}),
      });
    case 'assistant-delta':
      return withoutEffects(applyDeltaFrame(journal, frame));
    case 'assistant-question':
      return withoutEffects(applyQuestionFrame(journal, frame));
    case 'assistant-question-closed': {
      const callId = textIn(frame['callId']);
      return withoutEffects(
        callId ? markQuestionClosed(journal, callId, frame['reason'], frame['answers']) : journal,
      );
    }
    case 'edit.commit': {
      if (!sameScope(journal, frame)) return withoutEffects(journal);
      const { journal: next, commit } = applyCommit(journal, frame);
      return { journal: next, effects: [{ type: 'commit', commit }] };
    }
    case 'edit.published':
      if (!sameScope(journal, frame)) return withoutEffects(journal);
      return {
        journal: applyPublished(journal),
        effects: [{ type: 'refresh', event: frame }],
      };
    default:
      return withoutEffects(journal);
  }
}

const bySeq = (a: EditRecord, b: EditRecord) => seqOf(a) - seqOf(b);
const recordsIn = (list: unknown): EditRecord[] =>
  (Array.isArray(list) ? (list as unknown[]) : []).filter((item): item is EditRecord =>
    Boolean(recordOrUndefined(item)?.['event'] ?? recordOrUndefined(item)?.['type']),
  );
/** Position of the oldest message. */
const oldestOf = (records: readonly EditRecord[]): number | null =>
  records.filter((record) => isMessage(record) && seqOf(record)).map(seqOf)[0] ?? null;

export const messageTextOf = (event: EditEvent): string => {
  const data = dataOf(event);
  const [nested, direct] = [messageOf(data)['content'], data['content']];
  return event.type === 'user/message'
    ? textOfContent(direct) || textOfContent(nested)
    : textOfContent(nested) || textOfContent(direct);
};
const lastAssistantTextOf = (records: readonly EditRecord[]): string =>
  records
    .map(eventOf)
    .filter((event) => event.type === 'assistant/message' && surfaceVisible(event))
    .map(messageTextOf)
    .findLast(Boolean) ?? '';

/** "3-2" for turn 3, step 2. A snapshot's partial text may have neither. */
const deltaKeyOf = (turn: number | null, step: number | null): string =>
  turn && step ? `${turn}-${step}` : 'snapshot';

function deltaFromSnapshot(frame: EditFrame, records: readonly EditRecord[], seq: number): EditDelta | null {
  const text = trimmedText(frame.assistantStream);
  if (!text || text === lastAssistantTextOf(records)) return null;
  const [turn, step] = [countIn(frame['assistantStreamTurn']), countIn(frame['assistantStreamStep'])];
  return { text, time: null, seq, turn, step };
}

/** Replaces the journal's content by the snapshot. */
function applySnapshot(journal: EditJournal, frame: EditFrame): EditJournal {
  const records = recordsIn(frame['records']).toSorted(bySeq);
  const cursor = numberIn(frame['cursor']);
  const stream = streamFromSnapshot(frame['assistantStream']);
  const deltaSeq = Math.max(0, numberIn(frame['assistantStreamSeq']));
  const delta = deltaFromSnapshot(frame, records, deltaSeq);
  let { running, turn } = journal;
  for (const event of records.map(eventOf)) {
    if (event.type !== 'turn/start' && event.type !== 'turn/end') continue;
    running = event.type === 'turn/start';
    turn = countIn(dataOf(event)['turn']) ?? turn;
  }
  const pendingQuestions = Object.entries(journal.questions).filter(([, question]) => question.pending);
  return {
    ...journal,
    records,
    cursor,
    hasMore: frame['hasMore'] === true,
    lastSeq: Math.max(cursor, ...records.map(seqOf)),
    oldestSeq: oldestOf(records),
    stream,
    delta,
    deltas: delta ? { [deltaKeyOf(delta.turn, delta.step)]: delta } : {},
    deltaSeq,
    questions: { ...Object.fromEntries(pendingQuestions), ...questionsFromRecords(records) },
    answers: {},
    pendingUser: null,
    running: running || stream !== null,
    turn: stream?.turn ?? turn,
    publishedThisTurn: false,
    saving: false,
    commit: null,
    commits: [],
  };
}

/** Appends the next entry to the log. An old one is ignored, a gap needs a new snapshot. */
function applyEvent(journal: EditJournal, event: EditEvent | undefined): FrameResult {
  const seq = event ? seqOf(event) : 0;
  if (!event || seq <= journal.lastSeq) return withoutEffects(journal);
  if (journal.lastSeq > 0 && seq > journal.lastSeq + 1) return { journal, effects: [{ type: 'resync' }] };
  const next: EditJournal = {
    ...journal,
    lastSeq: seq,
    records: [...journal.records, event],
    oldestSeq: isMessage(event) ? Math.min(journal.oldestSeq ?? seq, seq) : journal.oldestSeq,
  };
  return withoutEffects(KNOWN_EVENTS.has(event.type) ? withEvent(next, event, seq) : next);
}

/** Updates the state of the conversation with a new log entry. */
function withEvent(journal: EditJournal, event: EditEvent, seq: number): EditJournal {
  const data = dataOf(event);
  const turn = countIn(data['turn']);
  switch (event.type) {
    case 'turn/start':
      return {
        ...journal,
        running: true,
        saving: false,
        turn: turn ?? journal.turn,
        publishedThisTurn: false,
        delta: null,
      };
    case 'turn/end': {
      const ended = { ...journal, running: false, saving: false, turn: turn ?? journal.turn, delta: null };
      return updateCommitAnchor(ended, ended.turn, seq);
    }
    case 'assistant/message':
      return withCompleteMessage(journal, turn, countIn(data['step']));
    case 'user/message':
      return withoutConfirmedMessage(journal, event);
    case 'tool/call':
    case 'tool/result': {
      const questions = withQuestionEvent(journal.questions, event);
      return questions === journal.questions ? journal : { ...journal, questions };
    }
    default:
      return journal;
  }
}

/** An unknown turn or step matches any. */
const isMatch = (a: number | null, b: number | null) => a === null || b === null || a === b;

/** Replaces the streamed text by the complete message. */
function withCompleteMessage(journal: EditJournal, turn: number | null, step: number | null): EditJournal {
  const { stream } = journal;
  const key = deltaKeyOf(turn, step);
  const isKnown = turn !== null && step !== null;
  const { delta } = journal;
  const isDone = !isKnown || (delta?.turn === turn && delta.step === step);
  return {
    ...journal,
    deltas: isKnown ? Object.fromEntries(Object.entries(journal.deltas).filter(([one]) => one !== key)) : {},
    delta: isDone ? null : delta,
    stream: stream && isMatch(stream.turn, turn) && isMatch(stream.step, step) ? null : stream,
  };
}

/**
 * Removes the pending message once the log contains it. The text is identical; an older message can have the same text.
 */
function withoutConfirmedMessage(journal: EditJournal, event: EditEvent): EditJournal {
  const { pendingUser: pending } = journal;
  const isCopy =
    pending &&
    event.type === 'user/message' &&
    seqOf(event) > pending.after &&
    messageTextOf(event) === pending.text;
  return isCopy ? { ...journal, pendingUser: null } : journal;
}

/** Appends a piece of streamed text. */
function applyDeltaFrame(journal: EditJournal, frame: Fields): EditJournal {
  const seq = numberIn(frame['seq']);
  const text = typeof frame['text'] === 'string' ? frame['text'] : '';
  if (seq <= journal.deltaSeq || !text) return journal;
  const [turn, step] = [countIn(frame['turn']), countIn(frame['step'])];
  const key = deltaKeyOf(turn, step);
  // The next piece continues the snapshot's partial text.
  const { snapshot, ...others } = journal.deltas;
  const isContinued = !journal.deltas[key] && snapshot !== undefined && key !== 'snapshot';
  const before = isContinued ? snapshot : journal.deltas[key];
  const delta: EditDelta = {
    text: (before?.text ?? '') + text,
    time: before?.time ?? countIn(frame['at']),
    seq,
    turn: turn ?? before?.turn ?? null,
    step: step ?? before?.step ?? null,
  };
  const deltas = { ...(isContinued ? others : journal.deltas), [key]: delta };
  return { ...journal, deltas, delta, deltaSeq: seq };
}

/** Adds older entries at the beginning. */
export function prependHistory(
  journal: EditJournal,
  { records: older, hasMore }: { records?: unknown; hasMore?: unknown },
): EditJournal {
  const knownSeqs = new Set(journal.records.map(seqOf));
  const added = recordsIn(older).filter((record) => !seqOf(record) || !knownSeqs.has(seqOf(record)));
  const records = [...added, ...journal.records].toSorted(bySeq);
  return {
    ...journal,
    records,
    hasMore: hasMore === true,
    oldestSeq: oldestOf(records),
    questions: { ...questionsFromRecords(records), ...journal.questions },
  };
}

/**
 * Restores what snapshots do not contain, if the conversation is the same: the pending message, the results of saving
 * and the given answers.
 */
export function keepLocalState(before: EditJournal, after: EditJournal): EditJournal {
  const questions = Object.fromEntries(
    Object.entries(after.questions).map(([callId, question]) => {
      const localQuestion = before.questions[callId];
      const closed = localQuestion?.closed ?? question.closed ?? null;
      return [
        callId,
        {
          ...question,
          ...localQuestion,
          closed,
          resolved: Boolean(localQuestion?.resolved) || question.resolved,
        },
      ];
    }),
  );
  const { pendingUser, commits, commit, answers } = before;
  const merged: EditJournal = { ...after, pendingUser, commits, commit, answers, questions };
  return after.records.map(eventOf).reduce((journal, event) => {
    const turn = countIn(dataOf(event)['turn']);
    return event.type === 'turn/end'
      ? updateCommitAnchor(journal, turn, seqOf(event))
      : withoutConfirmedMessage(journal, event);
  }, merged);
}
