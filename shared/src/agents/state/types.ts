import type { FailedResult } from '@/core/http';
import type { AgentAutofillResult, AutofillMode, SmartConfigFile } from '../model/autofill';
import type { CreationMemory } from '../calls/create-once';
import type { AudienceDraft } from '../model/audience-request';
import type { AcquisitionAgent, AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';

/** A schedule that could not be read is never saved over the real one; `typed` waits for it since before a restart. */
export type ScheduleReading =
  | { state: 'loading'; typed?: DeepPartial<AgentScheduleUpdate> }
  | { state: 'failed'; failure: FailedResult; typed?: DeepPartial<AgentScheduleUpdate> }
  | { state: 'ready'; value: AgentScheduleUpdate };

/** One agent in the form: created, edited, or a colleague's looked at. */
export interface AgentCreateSession {
  /** Another number for each opening: an answer that comes late belongs to its own, or to nobody. */
  key: number;
  userId: string;
  modalMode: 'create' | 'edit' | 'view';
  editingAgentId: number | null;
  createForm: AgentCreateRequest;
  schedule: ScheduleReading;
  /** As it was opened or last saved; what differs from it would be lost. */
  saved: { form: AgentCreateRequest; schedule: AgentScheduleUpdate | null };
  isSaving: boolean;
  /** A save was refused: from now on fields show what they lack. */
  formSubmitAttempted: boolean;
  scheduleSubmitAttempted: boolean;
  /** The section that the form opens and scrolls to. */
  formScrollTarget: 'schedule' | null;
  smartConfigFiles: SmartConfigFile[];
  /** A smart fill is running. */
  isExtracting: boolean;
  /** What a smart fill found while nobody was looking. */
  pendingAutofillResult: AgentAutofillResult | null;
}

export interface AgentRunOptions {
  leadCount?: number;
  /** Who finds the key contacts; without it the agent's own setting counts. */
  contactsChoice?: 'hunter' | 'self';
  /** The service works on it: it may refuse the question after its chat was found, for want of points. */
  onAccepted?: () => void;
  /** Offered as "重试" when it is unknown whether a run is under way. Leave it out where a dialog stays open for that. */
  onRetry?: () => void;
}

/** The user's agents that look for customers, and the one that is being set up. Operations tell their failures themselves. */
export interface AgentState extends AgentRuns {
  agents: AcquisitionAgent[];
  isLoadingAgents: boolean;
  /** The list has been read at least once. */
  agentsLoaded: boolean;
  /** The last reading failed; the old list stays. */
  agentsFailure: FailedResult | null;
  /** The user's example agent is being made. */
  isAutoCreatingAgent: boolean;
  editor: AgentCreateSession | null;
  /** An audience is being created. */
  isCreating: boolean;
  /** A form is on the screen: what a smart fill finds is written into it at once, else it waits. */
  isCreateViewFocused: boolean;

  /**
   * Gives what the service sent, or the known list when it sent nothing. Quiet for what repeats itself: `agentsFailure` tells
   * the screens all the same.
   */
  refreshAgents(options?: { isQuiet?: boolean }): Promise<AcquisitionAgent[]>;
  /** True once it is gone. Screens that call it an audience say so. */
  deleteAgent(id: number, words?: { done: string; failed: string }): Promise<boolean>;
  copyAgent(id: number): Promise<void>;
  /** Gives the new agent's id, or null. */
  createAudience(input: AudienceDraft, memory: CreationMemory): Promise<number | null>;

  openCreateModal(form?: AgentCreateRequest): Promise<void>;
  /** True once the form is open. What was left unsaved in it is there again. */
  editAgent(id: number): Promise<boolean>;
  /** Leaves the open form and what was typed there. A smart fill goes on, and its result waits. */
  closeCreateModal(): Promise<void>;
  /** For a page that shows the editor in its place: only a form that is being filled stays open or comes back. */
  restoreCreateView(): Promise<void>;
  setCreateViewFocused(isFocused: boolean): void;
  /** Fields that are not named stay. Changes at once, so that the cursor stays where somebody types. */
  updateCreateForm(change: DeepPartial<AgentCreateRequest>): void;
  updateScheduleForm(schedule: AgentScheduleUpdate): void;
  setFormScrollTarget(section: AgentCreateSession['formScrollTarget']): void;
  /** Reads the schedule of the open agent again after a failure. */
  retrySchedule(): Promise<void>;
  /** Both give the agent's id, or null when something was not saved. */
  createAgent(): Promise<number | null>;
  updateAgent(): Promise<number | null>;

  addSmartConfigFiles(files: readonly File[]): Promise<void>;
  removeSmartConfigFile(id: string): void;
  extractCompanyInfo(request: { url: string; fileKeys: string[]; applyMode?: AutofillMode }): Promise<void>;
  applyPendingAutofill(): Promise<void>;
  discardPendingAutofill(): void;
}

/** What starts a run. */
export interface AgentRuns {
  /** Gives the chat in which the run takes place. A running agent is not started again. */
  runAgentHeadless(id: number, options?: AgentRunOptions): Promise<number | null>;
  /** Runs it before the user's eyes, in its chat. */
  runAgentImmediately(id: number): Promise<void>;
  startNewConversation(id: number): Promise<void>;
  openAgentConversation(chatId: number): Promise<void>;
}
