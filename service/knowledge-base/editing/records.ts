import { ACCOUNTS } from '../../account/seed';
import { MINUTE } from '../../core/clock';
import { part } from '../../core/world';

export const EDIT_ROLES = ['wiki', 'company_profile', 'ideal_customer_profile', 'outreach_strategy'] as const;
export type EditRole = (typeof EDIT_ROLES)[number];

export interface LogEntry {
  type: string;
  /** Counted from 1 without gaps. */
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

export interface Wish {
  requestId: string;
  text: string;
  /** The page that it is about. */
  page: string;
}

/** What happens in a turn, one after the other. */
export type Act =
  | { do: 'begin'; wish: Wish }
  /** Something for the log; `unsent` keeps it from whoever listens, as a lost event would be. */
  | { do: 'log'; type: string; data: Record<string, unknown>; unsent?: boolean }
  | { do: 'write'; text: string }
  | { do: 'ask'; questions: Question[] }
  | { do: 'give up'; reason: 'timeout' | 'cancelled' }
  | { do: 'save'; wish: Wish; how: Saving }
  | { do: 'end'; reason?: string };
export type Saving = 'page' | 'two pages' | 'nothing' | 'failure';
export interface Step {
  /** Milliseconds after the one before. */
  after: number;
  act: Act;
}

/** A conversation that edits; the latest of its owner and role is the one in use. */
export interface EditSession {
  id: string;
  user_id: string;
  role: EditRole;
  log: LogEntry[];
  turn: number;
  running: boolean;
  /** What is still to come, and when the last step was made. */
  steps: Step[];
  since: number;
  /** The text that is being written. */
  writing: string;
  /** Counts its pieces. */
  pieces: number;
  question: string | null;
  requests: string[];
  /** When somebody last said something; the session is let go half an hour later. */
  heard_at: number;
  /** When a turn last ended: what was restored since, the assistant does not know. */
  read_at: string;
  failures: number;
  /** What came of saving the last turn that saved anything. */
  saved: { turn: number; frame: Record<string, unknown> } | null;
  /** What was asked for and has not been saved: "继续保存" means this. */
  unsaved: Wish | null;
  desynced: boolean;
}

export const newSession = (id: string, user_id: string, role: EditRole, now: number): EditSession => ({
  id,
  user_id,
  role,
  log: [],
  turn: 0,
  running: false,
  steps: [],
  since: now,
  writing: '',
  pieces: 0,
  question: null,
  requests: [],
  heard_at: now,
  read_at: new Date(now).toISOString(),
  failures: 0,
  saved: null,
  unsaved: null,
  desynced: false,
});

const WISHES = ['把交期写清楚', '认证那一段再短一点', '起订量换成表格', '补一句质保'];

/** A long conversation about the pages, and one whose place has been lost. */
export const editSessions = part('kb-edit-sessions', ({ world, ago }): EditSession[] => {
  const { user_id } = ACCOUNTS.complete;
  const long = newSession('kb-edit-1', user_id, 'wiki', world.clock.now());
  for (let turn = 1; turn <= 45; turn++) {
    const time = ago((50 - turn) * MINUTE * 30);
    const add = (type: string, data: LogEntry['data']) =>
      long.log.push({ type, seq: long.log.length + 1, time, data });
    add('turn/start', { turn });
    add('user/message', {
      source: { kind: 'user' },
      content: [{ type: 'text', text: `${WISHES[turn % WISHES.length]}（第 ${turn} 次）` }],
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
