import type { ComposerAsset } from '@/design/values/attachments';
import { pickFilesWeb } from '@/platform/files';
import { Platform } from '@/platform/platform';

type PickImageResult = { canceled: true } | { canceled: false; assets: ComposerAsset[] };
const DEFAULT_MAX_IMAGES = 3;

/** Opens the file dialog for images; phone apps have none. */
export async function pickImage({ multiple = false, maxImages = 0 } = {}): Promise<PickImageResult> {
  if (Platform.OS !== 'web') return { canceled: true };
  const picked = await pickFilesWeb({
    accept: 'image/*',
    multiple,
    maxFiles: maxImages || DEFAULT_MAX_IMAGES,
  });
  if (picked.canceled) return picked;
  const { fileToComposerAsset } = await import('@/design/values/attachments');
  return { canceled: false, assets: picked.files.map(fileToComposerAsset) };
}

/** This client has no camera support. */
export const captureImage = (): Promise<PickImageResult> => Promise.resolve({ canceled: true });
