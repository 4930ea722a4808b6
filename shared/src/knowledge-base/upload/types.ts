import type { KbRebuildResponse } from '../api/client';
import type { KbApiResult } from '../api/result';
import type { KbUploadProgress } from '../api/uploads';

export interface KbUploadEntry {
  /** Stable while the entry is selected. */
  key: string;
  /** The file's path in the selected folder, or its name. */
  path: string;
  bytes: number;
}
/** The files selected for upload, after validation. */
export interface KbUploadSelection {
  accepted: readonly KbUploadEntry[];
  errors: readonly { key: string; path?: string; message: string }[];
  /** Hidden files and folders. */
  ignoredCount: number;
  totalBytes: number;
  /** There are accepted files and no errors. */
  ready: boolean;
}

/** The shared file selection as the onboarding panel shows it, with its actions. */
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
  /** Resolves to whether the service has accepted the files. */
  onSubmit: () => Promise<boolean>;
  onDropZoneRef: (zone: HTMLElement | null) => (() => void) | undefined;
}

/**
 * The same selection for a dialog. `submit` resolves to a boolean for the supplement dialog, to the response for a
 * rebuild.
 */
export interface KbUploadHandle<Result = boolean> extends Pick<
  KbOnboardingUpload,
  'state' | 'progress' | 'busy' | 'status' | 'error' | 'dragging' | 'onDropZoneRef'
> {
  /** Opens the file or folder picker; its files replace the current ones. */
  pick: (folder: boolean) => void;
  remove: (key: string) => void;
  clear: () => void;
  submit: () => Promise<Result>;
}
export interface KbRebuildUpload extends KbUploadHandle<KbApiResult<KbRebuildResponse>> {
  cancel: () => void;
}
