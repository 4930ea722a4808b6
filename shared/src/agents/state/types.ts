import type { FailedResult } from '@/core/http';
import type { AcquisitionAgent, AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';

/** A schedule that could not be read is never saved over the real one. */
export type ScheduleReading =
  | { state: 'loading' }
  | { state: 'failed'; failure: FailedResult }
  | { state: 'ready'; value: AgentScheduleUpdate };

/** One agent in the form: created, edited, or a colleague's looked at. */
export interface AgentEditor {
  /** Another number for each opening: an answer that comes late belongs to its own, or to nobody. */
  key: number;
  modalMode: 'create' | 'edit' | 'view';
  editingAgentId: number | null;
  createForm: AgentCreateRequest;
  schedule: ScheduleReading;
  /** A save was refused: from now on fields show what they lack. */
  formSubmitAttempted: boolean;
}

/** The user's agents that look for customers, and the one that is being set up. Operations tell their failures themselves. */
export interface AgentState {
  agents: AcquisitionAgent[];
  isLoadingAgents: boolean;
  searchQuery: string;
  editor: AgentEditor | null;
  /** A create or an update is on its way. */
  isCreating: boolean;

  setSearchQuery(text: string): void;
  refreshAgents(): Promise<AcquisitionAgent[]>;
  deleteAgent(id: number): Promise<void>;
  copyAgent(id: number): Promise<void>;

  openCreateModal(): Promise<void>;
  /** True once the form is open. */
  editAgent(id: number): Promise<boolean>;
  closeCreateModal(): void;
  /** Fields that are not named stay. Changes at once, so that the cursor stays where somebody types. */
  updateCreateForm(change: DeepPartial<AgentCreateRequest>): void;
  updateScheduleForm(schedule: AgentScheduleUpdate): void;
  /** Reads the schedule of the open agent again after a failure. */
  retrySchedule(): Promise<void>;
  /** Both give the agent's id, or null when nothing was saved. */
  createAgent(): Promise<number | null>;
  updateAgent(): Promise<number | null>;
}

/** What starts a run; the store takes it on together with the runs. */
export interface AgentRuns {
  /** Gives the chat in which the run takes place. A running agent is not started again. */
  runAgentHeadless(
    id: number,
    options?: { leadCount?: number; contactsChoice?: 'hunter' | 'self' },
  ): Promise<number | null>;
  runAgentImmediately(id: number): Promise<void>;
  openAgentConversation(chatId: number): Promise<void>;
}
