import { UNKNOWN_MIME_TYPE } from '../mime';

export interface PickedAsset {
  uri: string;
  fileName?: string | null;
  type?: string | null;
  fileSize?: number;
  /** Set where the platform already holds the file. */
  file?: File;
}

/** Reads an address into a file; an address that cannot be read rejects. */
export async function uriToFile(uri: string, fileName: string, mimeType?: string | null): Promise<File> {
  const answer = await fetch(uri);
  if (answer.status >= 400) throw new Error(`Cannot read ${fileName}: status ${answer.status}`);
  const content = await answer.blob();
  return new File([content], fileName, { type: mimeType || content.type || UNKNOWN_MIME_TYPE });
}

export const pickedAssetsToFiles = (assets: readonly PickedAsset[]): Promise<File[]> =>
  Promise.all(
    assets.map(
      async (asset) =>
        asset.file ??
        uriToFile(asset.uri, asset.fileName || `image-${Date.now()}.jpg`, asset.type || 'image/jpeg'),
    ),
  );
