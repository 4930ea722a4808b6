/** What the page of background checks knows and does, one interface for each part of its store. */
import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import type { ComposerAsset } from '@/design/values/attachments';
import type { CustomerContextValue } from '@/prospects/store/store';
import type { CompanyRecordFilter } from '../records/filter';
import type { PendingAutoOpen } from '../rules/auto-open';
import type { RowChange, RowChanges } from '../sheet/rows';
import type {
  BackgroundCheckCompanyInput,
  BackgroundCheckQueue,
  BackgroundCheckRecord,
  BackgroundCheckSheetRow,
  BackgroundCheckSheetUpload,
  BackgroundCheckTask,
  BackgroundCheckUploadSummary,
} from '../types';

export interface Following {
  /** What was read last; null until then. */
  queue: BackgroundCheckQueue | null;
  /** The first answer has come, whatever it was. */
  isQueueAsked: boolean;
  /** The page of records as it was read last; null until then. */
  records: readonly BackgroundCheckRecord[] | null;
  /** Records that have left this page or filter since, as they are now: a check that ended is no "进行中" any more. */
  left: readonly BackgroundCheckRecord[];
  total: number;
  /** Another one with each list that the user has asked for; one that comes by itself only brings it up to date. */
  edition: number;
  /** Somebody waits for the records. */
  recordsLoading: boolean;
  /** The last attempt to read them failed; older ones stay. */
  hasFailed: boolean;
  page: number;
  /** The search as it is typed, and as it counts. */
  search: string;
  keyword: string;
  filter: CompanyRecordFilter;
  /** The record that the user is asked about. */
  doomed: BackgroundCheckRecord | null;
  isDeleting: boolean;

  loadQueue(): Promise<BackgroundCheckQueue | null>;
  /** Quietly: nothing shows that it is under way. */
  loadRecords(options?: {
    quiet?: boolean;
  }): Promise<ApiResult<{ items: BackgroundCheckRecord[]; total: number }>>;
  refreshRecords(): Promise<void>;
  /** After something has changed that both know of. */
  reload(): Promise<void>;
  setSearch(text: string): void;
  applySearch(): void;
  setFilter(filter: CompanyRecordFilter): void;
  clearRecordSearch(): void;
  goToRecordPage(page: number): void;
  askToDelete(record: BackgroundCheckRecord | null): void;
  deleteRecord(): Promise<void>;
  follow(store: StoreApi<Checks>): () => void;
}

export interface Awaited {
  /** Tasks whose conversation opens once their turn has come. */
  awaited: readonly PendingAutoOpen[];
  /** Brings the conversation of a new task to the front, now or when its turn comes. */
  openTaskChat(
    task: BackgroundCheckTask['task'],
    companies: readonly BackgroundCheckCompanyInput[],
    records: readonly BackgroundCheckRecord[],
    options?: { quiet?: boolean },
  ): void;
  /** Looks whether any of their turns has come. */
  settleAwaited(): void;
}

export interface Sheet {
  upload: BackgroundCheckSheetUpload;
  /** Those that have not been submitted. */
  rows: readonly BackgroundCheckSheetRow[];
  /** The numbers of the rows to submit. */
  selected: ReadonlySet<number>;
}

export interface Intake {
  /** "card" takes files, "prospect" companies of the pool; both stand over the home view. */
  view: 'home' | 'card' | 'prospect';
  /** Companies as they are typed, one a line. */
  text: string;
  images: readonly ComposerAsset[];
  sheet: Sheet | null;
  /** By uploads: whoever takes one up again finds his corrections. */
  corrections: Readonly<Record<string, RowChanges>>;
  /** By uploads, too: the rows that the user has chosen among those of this batch, perhaps none. */
  choices: Readonly<Record<string, readonly number[]>>;
  /** By uploads: the rows that the user has removed. */
  removed: Readonly<Record<string, readonly number[]>>;
  sheetReading: boolean;
  /** What the reports of these files should look at. */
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

/** What the user is asked to confirm. A submission uses it as it was when it began. */
export type Confirmation = NewChecks | ReadCards;

export interface NewChecks {
  source: 'info' | 'prospect' | 'sheet';
  companies: readonly BackgroundCheckCompanyInput[];
  /** Of a sheet. */
  uploadId?: string;
  /** It was checked before: what is typed in the page is about others. */
  isAgain?: boolean;
}
/** A task that waits for a yes to the companies on its cards. */
export interface ReadCards {
  source: 'card';
  companies: readonly BackgroundCheckCompanyInput[];
  taskId: number;
  /** Its cards are those of the upload view. */
  isOfImages: boolean;
}

/** What asks about the costs; `Submission` carries it out. */
export interface Asking {
  /** Asks before anything is charged. An open question stays. */
  ask(confirmation: Confirmation): void;
  startChecks(companies: readonly BackgroundCheckCompanyInput[]): void;
  startProspectChecks(): Promise<void>;
  checkAgain(record: BackgroundCheckRecord, email?: string | null): void;
  startSheetChecks(): Promise<void>;
}

export interface Submission {
  confirmation: Confirmation | null;
  confirmSubmitting: boolean;

  confirm(): Promise<void>;
  cancelConfirmation(): Promise<void>;
  /** Removes typed companies whose checks have begun although the answer was lost, as after a restart. */
  settleHandedIn(): Promise<void>;
}

export interface CardFlow {
  /** How far the pictures are: on their way, or being read. */
  cardStage: 'uploading' | 'recognizing' | null;
  recognizeCardImages(): Promise<void>;
  /** Asks about the companies of a task whose cards have been read. */
  reviewCardTask(taskId: number): Promise<void>;
}

/** All that the page of background checks knows while it is shown. Only what was typed outlives it (`kept-text.ts`). */
export type Checks = Following & Awaited & Intake & Asking & Submission & CardFlow;

/** What the page does for its store. */
export interface Surroundings {
  /** Stays known when the session is lost. */
  userId: () => string | null;
  isSignedIn: () => boolean;
  /** Companies of the pool are ticked there. */
  prospects: StoreApi<CustomerContextValue>;
  openConversation: (chatId: number, label: string) => void;
  closeReport: (reportKey: string) => void;
}

export interface Part {
  get: () => Checks;
  set: StoreApi<Checks>['setState'];
  around: Surroundings;
  /** False once the page has gone. */
  isShown: () => boolean;
}
