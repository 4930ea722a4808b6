import { UNKNOWN_MIME_TYPE } from '../mime';

interface PickedAsset {
  uri: string;
  fileName?: string | null;
  type?: string | null;
  fileSize?: number;
  /** Set if the platform already provides the file. */
  file?: File;
}

/** Loads an address as a file; rejects if it cannot be read. */
export async function uriToFile(uri: string, fileName: string, mimeType?: string | null): Promise<File> {
  const response = await fetch(uri);
  if (response.status >= 400) throw new Error(`Cannot read ${fileName}: status ${response.status}`);
  const content = await response.blob();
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
