const isReadable = (file: File): Promise<boolean> =>
  new Promise((resolve) => {
    const reader = new FileReader();
    // Reading a deleted file may succeed with an empty result.
    reader.addEventListener('load', () =>
      resolve(file.size === 0 || (reader.result as ArrayBuffer).byteLength > 0),
    );
    reader.addEventListener('error', () => resolve(false));
    reader.readAsArrayBuffer(file.slice(0, 1));
  });

/**
 * Returns an error text if one of the chosen files cannot be read any more. Files that were changed, moved or deleted
 * after they were chosen cannot be uploaded, and the upload error looks like a network error.
 */
export async function getChangedFileError(files: readonly File[]): Promise<string | undefined> {
  const readable = await Promise.all(files.map(isReadable));
  const changed = files[readable.indexOf(false)];
  return changed && `「${changed.name}」选好后又有改动，或已被移走，请移除它再重新选择`;
}
