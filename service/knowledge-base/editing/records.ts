import { ACCOUNTS } from '../../account/seed';
import { defineData, MINUTE } from '../../core';
import { DOCUMENTS } from '../files';

/** What a session edits: the pages, or one of the business documents. */
export const EDIT_ROLES = ['wiki', ...DOCUMENTS] as const;
export type EditRole = (typeof EDIT_ROLES)[number];

export interface LogEntry {
  type: string;
  /** Starts at 1 and has no gaps. */
  seq: number;
  time: string;
  data: Record<string, unknown>;
}

export interface Question {
  id: string;
  header: string;
  question: string;
  multiSelect?: boolean;
  options: { label: string; description?: string }[];
}

/** A user's request to change a page. */
export interface EditRequest {
  requestId: string;
  text: string;
  /** The page to change. */
  page: string;
}

/** The actions of a turn, executed one after another. */
export type EditAction =
  | { do: 'begin'; request: EditRequest }
  /** Adds a log entry. */
  | { do: 'log'; type: string; data: Record<string, unknown> }
  | { do: 'write'; text: string }
  | { do: 'ask'; questions: Question[] }
  | { do: 'expire' }
  /** Adds the steps that answer the request and save its changes, as the page is now. */
  | { do: 'answer'; request: EditRequest; outcome: SimulatedOutcome }
  | { do: 'save'; request: EditRequest; outcome: SimulatedOutcome }
  | { do: 'end' };
export type SimulatedOutcome = 'page' | 'two pages' | 'nothing' | 'failure';
export interface Step {
  /** Milliseconds after the previous step. */
  after: number;
  action: EditAction;
}

/** A new editing conversation. The latest one for an owner and role is the current one. */
export const newSession = (id: string, user_id: string, role: EditRole, now: number) => ({
  id,
  user_id,
  role,
  log: [] as LogEntry[],
  turn: 0,
  running: false,
  /** Remaining steps, and the time of the last one. */
  steps: [] as Step[],
  since: now,
  /** Text of the message in progress. */
  writing: '',
  /** Number of text pieces sent. */
  pieces: 0,
  /** The call id of the question that the user has to answer. */
  question: null as string | null,
  /** Ids of the received requests, so that a repeated one is ignored. */
  requests: [] as string[],
  /** Time of the user's last activity; the session expires half an hour later. */
  heard_at: now,
  /** End of the last turn. The assistant does not know of versions restored after it. */
  read_at: new Date(now).toISOString(),
  /** Number of simulated failures; each has the next reason. */
  failures: 0,
  /** Result of the last turn that saved something. */
  saved: null as { turn: number; frame: Record<string, unknown> } | null,
  /** The last request that was not saved; "继续保存" refers to it. */
  unsaved: null as EditRequest | null,
  /** The session must be synchronised before it continues; simulated. */
  desynced: false,
});
export type EditSession = ReturnType<typeof newSession>;

const SAMPLE_REQUESTS = ['把交期写清楚', '认证那一段再短一点', '起订量换成表格', '补一句质保'];

/** A long conversation about the pages, and one that is out of sync. */
export const editSessions = defineData('kb-edit-sessions', ({ world, ago }): EditSession[] => {
  const { user_id } = ACCOUNTS.complete;
  const long = newSession('kb-edit-1', user_id, 'wiki', world.clock.now());
  for (let turn = 1; turn <= 45; turn++) {
    const time = ago((50 - turn) * MINUTE * 30);
    const add = (type: string, data: LogEntry['data']) =>
      long.log.push({ type, seq: long.log.length + 1, time, data });
    add('turn/start', { turn });
    add('user/message', {
      source: { kind: 'user' },
      content: [{ type: 'text', text: `${SAMPLE_REQUESTS[turn % SAMPLE_REQUESTS.length]}（第 ${turn} 次）` }],
    });
    add('assistant/message', {
      turn,
      step: 1,
      content: [{ type: 'text', text: `改好了，这是第 ${turn} 次修改。` }],
    });
    add('turn/end', { turn, reason: { kind: 'done' } });
    long.turn = turn;
  }
  const lost = newSession('kb-edit-2', user_id, 'outreach_strategy', world.clock.now());
  return [long, { ...lost, desynced: true }];
});
