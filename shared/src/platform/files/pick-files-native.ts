import { extensionAcceptToMimeTypes, UNKNOWN_MIME_TYPE } from '../mime';
import { nativeServices } from '../native-services';
import { Platform } from '../platform';
import { ANY_TYPE, limitFiles, type PickFilesOptions, type PickFilesResult } from './pick-files';
import { uriToFile } from './to-file';

export async function pickFilesNative(options: PickFilesOptions = {}): Promise<PickFilesResult> {
  const { accept = '', folder = false, multiple = folder, maxFiles, mimeTypes } = options;
  const types = mimeTypes ?? extensionAcceptToMimeTypes(accept);
  const chosen = await nativeServices().pickDocuments?.({
    types: types.length ? types : [ANY_TYPE],
    multiple,
  });
  const documents = limitFiles(chosen ?? [], maxFiles ?? (multiple ? undefined : 1));
  if (documents.length === 0) return { canceled: true };
  const files = await Promise.all(
    documents.map(
      async ({ uri, name, mimeType, file }) =>
        // Only a picker that is called on a web page provides the file itself.
        (Platform.OS === 'web' && file) ||
        uriToFile(uri, name || `file-${Date.now()}`, mimeType || UNKNOWN_MIME_TYPE),
    ),
  );
  return { canceled: false, files };
}
