import { fileToComposerAsset, type ComposerAsset } from '@/design/values/attachments';
import { pickFilesWeb } from '@/platform/files';
import { Platform } from '@/platform/platform';

type PickImageResult = { canceled: true } | { canceled: false; assets: ComposerAsset[] };
const DEFAULT_MOST = 3;

/** Lets the user choose pictures; only a page has a dialog for them. */
export async function pickImage({ multiple = false, maxImages = 0 } = {}): Promise<PickImageResult> {
  if (Platform.OS !== 'web') return { canceled: true };
  const picked = await pickFilesWeb({ accept: 'image/*', multiple, maxFiles: maxImages || DEFAULT_MOST });
  return picked.canceled ? picked : { canceled: false, assets: picked.files.map(fileToComposerAsset) };
}

/** This client takes no photos. */
export const captureImage = (): Promise<PickImageResult> => Promise.resolve({ canceled: true });
