import type { KbRebuildAnswer } from '../api/client';
import type { KbApiResult } from '../api/result';
import type { KbUploadProgress } from '../api/uploads';

export interface KbUploadEntry {
  /** The same for as long as the entry is chosen. */
  key: string;
  /** Its place in the folder that it came from, or its name. */
  path: string;
  bytes: number;
}
/** What was chosen to be uploaded, after the rules have been applied. */
export interface KbUploadSelection {
  accepted: readonly KbUploadEntry[];
  errors: readonly { key: string; path?: string; message: string }[];
  /** Hidden files and folders. */
  ignoredCount: number;
  totalBytes: number;
  /** Something can be sent, and nothing stands in its way. */
  ready: boolean;
}

/** The one selection of files, with everything that a panel or dialog shows of it and does with it. */
export interface KbOnboardingUpload {
  state: KbUploadSelection;
  progress: KbUploadProgress | null;
  busy: boolean;
  status: string | null;
  error: string | null;
  ctaLabel: string;
  chooseMenuOpen: boolean;
  dragging: boolean;
  onToggleChooseMenu: () => void;
  onChooseFiles: () => void;
  onChooseFolder: () => void;
  onRemove: (key: string) => void;
  onClear: () => void;
  /** Whether the service has taken the files and reads them. */
  onSubmit: () => Promise<boolean>;
  onDropZoneRef: (zone: HTMLElement | null) => (() => void) | undefined;
}

/** The same selection for a dialog: the supplement dialog's `submit` gives true or false, the rebuild's an answer. */
export interface KbUploadHandle<Result = boolean> extends Pick<
  KbOnboardingUpload,
  'state' | 'progress' | 'busy' | 'status' | 'error' | 'dragging' | 'onDropZoneRef'
> {
  /** Lets files or a folder be chosen; they take the place of the former ones. */
  pick: (folder: boolean) => void;
  remove: (key: string) => void;
  clear: () => void;
  submit: () => Promise<Result>;
}
export interface KbRebuildUpload extends KbUploadHandle<KbApiResult<KbRebuildAnswer>> {
  callOff: () => void;
}
