const isReadable = (file: File): Promise<boolean> =>
  new Promise((resolve) => {
    const reader = new FileReader();
    // A deleted file reads as an empty one.
    reader.addEventListener('load', () =>
      resolve(file.size === 0 || (reader.result as ArrayBuffer).byteLength > 0),
    );
    reader.addEventListener('error', () => resolve(false));
    reader.readAsArrayBuffer(file.slice(0, 1));
  });

/**
 * Why chosen files cannot be sent; nothing when they can. The system gives out no file that was saved, moved or deleted
 * after it was chosen, and however often it is sent, it looks like a broken connection.
 */
export async function changedFileText(files: readonly File[]): Promise<string | undefined> {
  const readable = await Promise.all(files.map(isReadable));
  const changed = files[readable.indexOf(false)];
  return changed && `「${changed.name}」选好后又有改动，或已被移走，请移除它再重新选择`;
}
