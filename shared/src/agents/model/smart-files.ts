import type { SmartConfigFile } from './autofill';

// Limits for the files of a smart fill.
export const MAX_SMART_CONFIG_FILES = 5;
export const MAX_SMART_CONFIG_FILE_MB = 20;
export const SMART_CONFIG_FILE_ACCEPT =
  '.pdf,.doc,.docx,.xls,.xlsx,.ppt,.pptx,.png,.jpg,.jpeg,.webp,.txt,.csv';

export const isUploading = (files: readonly SmartConfigFile[]): boolean =>
  files.some(({ status }) => status === 'uploading');
/** Whether a smart fill can start: no other one is running and all files are uploaded. */
export const canStartSmartFill = ({
  isFilling,
  smartConfigFiles,
}: {
  isFilling: boolean;
  smartConfigFiles: readonly SmartConfigFile[];
}): boolean => !isFilling && !isUploading(smartConfigFiles);
