import type { FormSession } from '@/core/forms/form-sessions';
import type { FailedResult } from '@/core/http';
import type { DeepPartial } from '@/platform/deep-patch';
import type { AgentAutofillResult, SmartFillMode, SmartConfigFile } from '../model/smart-fill';
import type { ContactsChoice } from '../model/contact-policy';
import type { AudienceDraft } from '../model/audience-request';
import type { AcquisitionAgent, AgentCreateRequest } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';

export interface AgentFormValues {
  form: AgentCreateRequest;
  /** Null while it is not loaded, so that it is never saved over the stored one. */
  schedule: AgentScheduleUpdate | null;
}

/** An agent's form. */
export interface AgentFormSession extends FormSession<AgentFormValues> {
  isScheduleLoading: boolean;
  /** A save failed validation; from then on invalid fields show their error. */
  formSubmitAttempted: boolean;
  /** The same for the schedule. */
  scheduleSubmitAttempted: boolean;
  /** The section that the form opens and scrolls to. */
  formScrollTarget: 'schedule' | null;
  /** Uploaded for the next smart fill. */
  smartConfigFiles: SmartConfigFile[];
  /** The running smart fill, or the result of one that finished while the form was not visible. */
  smartFill: 'running' | AgentAutofillResult | null;
}

export interface AgentRunOptions {
  /** The number of companies; also becomes the agent's setting for later runs. */
  leadCount?: number;
  /** For this run only; defaults to the agent's setting. */
  contactsChoice?: ContactsChoice;
  /** Called once the service has accepted the run. It may refuse it, for lack of points, even after the chat was returned. */
  onAccepted?: () => void;
  /** Called by "重试" in the notice that it is unknown whether a run is active. Omit it where an open dialog allows a retry. */
  onRetry?: () => void;
}

export interface CreatedAudience {
  id: number;
  /** False if an earlier attempt has created it, perhaps with other conditions. */
  isNew: boolean;
}

/** The user's customer-search agents and the open form. The actions show their errors themselves. */
export interface AgentState extends AgentRuns {
  /** Administrators load the agents of all members, but see only their own and the selected member's. */
  agents: AcquisitionAgent[];
  isLoadingAgents: boolean;
  /** The list has been loaded at least once. */
  agentsLoaded: boolean;
  /** The last load failed; the old list stays visible. */
  agentsFailure: FailedResult | null;
  /** The example agent for a new user is being created. No screen shows this yet. */
  isAutoCreatingAgent: boolean;
  editor: AgentFormSession | null;
  /** An audience is being created. */
  isCreating: boolean;
  /** While the user sees the form, the result of a smart fill is applied immediately; otherwise the user is asked later. */
  isFormVisible: boolean;

  /**
   * Loads the list again. Returns all agents that the service sent, including those that `agents` hides; after a failure, `agents`.
   * With `isQuiet`, a failure shows no notice.
   */
  refreshAgents(options?: { isQuiet?: boolean }): Promise<AcquisitionAgent[]>;
  /** Returns whether it was deleted. `texts` replaces the notices, for screens that call it an audience. */
  deleteAgent(id: number, texts?: { done: string; failed: string }): Promise<boolean>;
  /** No screen offers this yet. */
  copyAgent(id: number): Promise<void>;
  /** Returns null after a failure. `form` is a name for the form, by which another attempt finds an audience that this one has created. */
  createAudience(input: AudienceDraft, form: string): Promise<CreatedAudience | null>;

  /** Opens the form of a new agent. No screen offers this yet. */
  openNewForm(): Promise<void>;
  /** Opens an agent's form, with the unsaved edits that `closeForm` has not discarded. Returns whether it was opened. */
  editAgent(id: number): Promise<boolean>;
  /** Closes the open form and discards edits that are not being saved. A pending smart fill keeps all, and offers its result later. */
  closeForm(): Promise<void>;
  /** Called on entering the page "找客": only a form with a pending smart fill stays open or is reopened. */
  restoreForm(): Promise<void>;
  setFormVisible(isVisible: boolean): void;
  /** Changes only the given fields. Synchronous, or the cursor would jump while the user types. */
  updateForm(change: DeepPartial<AgentCreateRequest>): void;
  updateScheduleForm(schedule: AgentScheduleUpdate): void;
  setFormScrollTarget(section: AgentFormSession['formScrollTarget']): void;
  /** Reloads the open agent's schedule after a failure. */
  retrySchedule(): Promise<void>;
  /** Creates or updates the agent. Returns its id, or null when something was not saved. */
  saveForm(): Promise<number | null>;

  addSmartConfigFiles(files: readonly File[]): Promise<void>;
  removeSmartConfigFile(id: string): void;
  startSmartFill(request: { url: string; fileKeys: string[]; applyMode?: SmartFillMode }): Promise<void>;
  applyPendingAutofill(): Promise<void>;
  discardPendingAutofill(): void;
}

export interface AgentRuns {
  /** Starts a run in the background and returns its chat, or null after a failure. A running agent is not started again. */
  runAgentHeadless(id: number, options?: AgentRunOptions): Promise<number | null>;
  openAgentConversation(chatId: number): Promise<void>;
  /** Opens the agent's chat and starts a run there. No screen offers this yet. */
  runAgentImmediately(id: number): Promise<void>;
  /** Opens a new chat with the agent, which its later runs use. No screen offers this yet. */
  startNewConversation(id: number): Promise<void>;
}
