/** The state and actions of the page "客户背调", with one interface per slice of the store. */
import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { ComposerAsset } from '@/design/values/attachments';
import type { CustomerContextValue } from '@/prospects/store/store';
import type { CompanyRecordFilter } from '../records/filter';
import type { PendingAutoOpen } from '../rules/auto-open';
import type { RowChange, Sheet, SheetEdits } from '../sheet/rows';
import type {
  BackgroundCheckCompanyInput,
  BackgroundCheckQueue,
  BackgroundCheckRecord,
  BackgroundCheckTask,
  BackgroundCheckUploadSummary,
} from '../types';

export type RecordQuery = Pick<RecordsAndQueue, 'page' | 'keyword' | 'filter'>;

export interface RecordsAndQueue {
  /** Null until loaded. */
  queue: BackgroundCheckQueue | null;
  /** The queue could not be loaded so far. */
  isQueueUnavailable: boolean;
  /** The current page of records; null until loaded. */
  records: readonly BackgroundCheckRecord[] | null;
  /** Records that no longer match this page or filter, such as finished checks under "进行中", in their current state. */
  movedAway: readonly BackgroundCheckRecord[];
  total: number;
  /** What the records and their total answer; the query may be newer. */
  shownQuery: RecordQuery;
  /** Changes with each list that the user has requested, but not with background refreshes. */
  listVersion: number;
  /** The user is waiting for the records. */
  recordsLoading: boolean;
  /** The last load failed. Records stay visible if they answer the same query. */
  hasFailed: boolean;
  page: number;
  /** The text in the search field. */
  search: string;
  /** The applied search. */
  keyword: string;
  filter: CompanyRecordFilter;
  /** The record in the open deletion dialog. */
  recordToDelete: BackgroundCheckRecord | null;
  isDeleting: boolean;

  loadQueue(): Promise<void>;
  loadRecords(): Promise<ApiResult<{ items: BackgroundCheckRecord[]; total: number }>>;
  refreshRecords(): Promise<void>;
  /** Reloads queue and records in the background. */
  reload(): Promise<void>;
  setSearch(text: string): void;
  applySearch(): void;
  setFilter(filter: CompanyRecordFilter): void;
  clearRecordSearch(): void;
  goToRecordPage(page: number): void;
  setRecordToDelete(record: BackgroundCheckRecord | null): void;
  deleteRecord(): Promise<void>;
  /** Loads queue and records and keeps them up to date until the returned function is called. */
  start(store: StoreApi<Checks>): () => void;
}

export interface PendingChats {
  /** Tasks whose chat opens when they start. */
  pendingChats: readonly PendingAutoOpen[];
  /** Opens the chat of a new task, now or when the task starts. `isQuiet`: does not announce that it will open later. */
  openTaskChat(
    task: BackgroundCheckTask['task'],
    companies: readonly BackgroundCheckCompanyInput[],
    records: readonly BackgroundCheckRecord[],
    isQuiet: boolean,
  ): void;
  /** Opens the chats of tasks that have started. */
  openStartedChats(): void;
}

export interface Intake {
  /** Over the home view, "card" opens the dialog for files (cards and tables), "prospect" the one for the user's prospects. */
  view: 'home' | 'card' | 'prospect';
  /** The typed companies, one per line. */
  text: string;
  images: readonly ComposerAsset[];
  sheet: Sheet | null;
  /** By upload id, so that they are restored when a table is opened again. */
  sheetEdits: Readonly<Record<string, SheetEdits>>;
  sheetReading: boolean;
  /** The user's instructions for the reports of uploaded files. */
  note: string;
  uploads: readonly BackgroundCheckUploadSummary[];

  switchView(view: Intake['view']): void;
  setText(text: string): void;
  setNote(note: string): void;
  pickUploadFiles(): Promise<void>;
  acceptDroppedFiles(files: readonly File[]): Promise<void>;
  removeCardImage(uri: string): void;
  clearCardImages(): void;
  loadRecentUploads(): Promise<void>;
  continueUpload(id: string): Promise<void>;
  clearSheet(): void;
  toggleRow(row: number): void;
  toggleAllRows(select: boolean): void;
  removeRow(row: number): void;
  updateRow(row: number, change: RowChange): void;
}

interface CompaniesToCheck {
  companies: readonly BackgroundCheckCompanyInput[];
}
interface TypedCompanies extends CompaniesToCheck {
  kind: 'typed';
  /** Rows above the companies that are left out as headings, unless the user takes them in. */
  likelyHeadings: readonly BackgroundCheckCompanyInput[];
}
interface RepeatedCheck extends CompaniesToCheck {
  kind: 'repeated';
  /** The failed check of the only company. */
  failed: BackgroundCheckRecord;
}
interface SelectedProspects extends CompaniesToCheck {
  kind: 'prospects';
}
interface SheetRows extends CompaniesToCheck {
  kind: 'sheet';
  uploadId: string;
}
/** Companies read from cards, whose task exists already and waits for a confirmation. */
export interface CardCompanies extends CompaniesToCheck {
  kind: 'cards';
  taskId: number;
  /** The images on this page that were read; empty if the confirmation was opened from a record. */
  images: readonly ComposerAsset[];
}

/** Checks for which the confirmation creates a task. */
export type NewChecks = TypedCompanies | RepeatedCheck | SelectedProspects | SheetRows;
/** The content of the open confirmation. */
export type Confirmation = NewChecks | CardCompanies;

/** Actions that open the confirmation; `Submission` handles the answer. */
export interface CheckRequests {
  /** Opens the confirmation once no other one is open and returns then, or when the user leaves the page. */
  requestConfirmation(confirmation: Confirmation): Promise<void>;
  startChecks(
    companies: readonly BackgroundCheckCompanyInput[],
    likelyHeadings: readonly BackgroundCheckCompanyInput[],
  ): void;
  /** Adds the rows that were left out as headings to the open confirmation. */
  includeHeadings(): void;
  startProspectChecks(): Promise<void>;
  checkAgain(record: BackgroundCheckRecord, email?: string | null): Promise<void>;
  startSheetChecks(): Promise<void>;
}

export interface Submission {
  confirmation: Confirmation | null;
  confirmSubmitting: boolean;

  confirm(): Promise<void>;
  cancelConfirmation(): Promise<void>;
  /** Removes companies from the typed text whose checks have started, on this page or another one. */
  removeStarted(names: ReadonlySet<string>): void;
  /** Finds submissions that have started although the response was lost, and lets all pages remove their companies. */
  findStarted(): Promise<void>;
}

export interface CardFlow {
  /** The progress of the uploaded images. */
  cardStage: 'uploading' | 'recognizing' | null;
  recognizeCardImages(): Promise<void>;
  /** Opens the confirmation for a task whose cards were read. */
  reviewCardTask(taskId: number): Promise<void>;
}

/** The store of the page. It lives as long as the page; only the user's input is persisted (`persist-input.ts`). */
export type Checks = RecordsAndQueue & PendingChats & Intake & CheckRequests & Submission & CardFlow;

/** Functions and stores that the page passes to the store. */
export interface PageDependencies {
  /** Stays available after the session has expired. */
  userId: () => string | null;
  isSignedIn: () => boolean;
  /** The store with the selected prospects. */
  prospects: StoreApi<CustomerContextValue>;
  /** Opens the chat of started checks, without the user having asked for it. */
  offerConversation: (chatId: number, label: string) => void;
  closeReport: (reportKey: string) => void;
}

export interface SliceContext {
  get: () => Checks;
  set: StoreApi<Checks>['setState'];
  dependencies: PageDependencies;
  /** False after the page was closed. */
  isMounted: () => boolean;
}
