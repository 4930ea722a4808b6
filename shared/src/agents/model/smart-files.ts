import type { SmartConfigFile } from './autofill';

/** Files that tell who the user is. */
export const MAX_SMART_CONFIG_FILES = 5;
export const MAX_SMART_CONFIG_FILE_MB = 20;
export const SMART_CONFIG_FILE_ACCEPT =
  '.pdf,.doc,.docx,.xls,.xlsx,.ppt,.pptx,.png,.jpg,.jpeg,.webp,.txt,.csv';

export const isUploading = (files: readonly SmartConfigFile[]): boolean =>
  files.some(({ status }) => status === 'uploading');
/** One smart fill at a time, and not before its files are there. */
export const canExtractSmartConfig = ({
  isExtracting,
  smartConfigFiles,
}: {
  isExtracting: boolean;
  smartConfigFiles: readonly SmartConfigFile[];
}): boolean => !isExtracting && !isUploading(smartConfigFiles);
