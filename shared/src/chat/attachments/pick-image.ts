import { pickFilesWeb, type PickFilesResult } from '@/platform/files';
import { Platform } from '@/platform/platform';

const DEFAULT_MAX_IMAGES = 3;

/** Opens the file dialog for images; phone apps have none. */
export async function pickImage({ multiple = false, maxImages = 0 } = {}): Promise<PickFilesResult> {
  if (Platform.OS !== 'web') return { canceled: true };
  return pickFilesWeb({ accept: 'image/*', multiple, maxFiles: maxImages || DEFAULT_MAX_IMAGES });
}

/** This client has no camera support. */
export const captureImage = (): Promise<PickFilesResult> => Promise.resolve({ canceled: true });
