import { recordOrUndefined } from '../../api/result';
import { applyStreamFrame } from './attempt-stream';
import { sameScope, applyCommit, applyPublished, updateCommitAnchor } from './commits';
import { applyDeltaFrame, withoutDelta } from './deltas';
import type { EditEvent, EditFrame, PublishedFrame } from './frames';
import type { EditCommit, EditJournal } from './journal';
import { withoutConfirmedMessage } from './pending-message';
import { markQuestionClosed, applyQuestionFrame, withQuestionEvent } from './questions';
import { countIn, dataOf, isMessage, KNOWN_EVENTS, seqOf, textIn } from './read-event';
import { applySnapshot } from './snapshot';

/**
 * What a frame requires besides the new journal. "gap": log entries are missing and a new snapshot is needed; "refresh":
 * the page may have changed. The others only report what was applied.
 */
type JournalEffect =
  | { type: 'gap' }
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

/** Appends the next entry to the log. An old one is ignored, a gap needs a new snapshot. */
function applyEvent(journal: EditJournal, event: EditEvent | undefined): FrameResult {
  const seq = event ? seqOf(event) : 0;
  if (!event || seq <= journal.lastSeq) return withoutEffects(journal);
  if (journal.lastSeq > 0 && seq > journal.lastSeq + 1) return { journal, effects: [{ type: 'gap' }] };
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
      };
    case 'turn/end': {
      const ended = { ...journal, running: false, saving: false, turn: turn ?? journal.turn };
      return updateCommitAnchor(ended, ended.turn, seq);
    }
    case 'assistant/message':
      return withoutStreamedText(journal, turn, countIn(data['step']));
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

/** Removes the streamed text of a message that the log now contains. */
function withoutStreamedText(journal: EditJournal, turn: number | null, step: number | null): EditJournal {
  const { stream, deltas } = journal;
  const isComplete = stream && isMatch(stream.turn, turn) && isMatch(stream.step, step);
  return { ...journal, deltas: withoutDelta(deltas, turn, step), stream: isComplete ? null : stream };
}
