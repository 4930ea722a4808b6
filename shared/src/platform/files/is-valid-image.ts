/** Whether the browser can decode an image. Photos from phones are often HEIC files renamed to ".jpg". */
export const isValidImage = async (file: Blob): Promise<boolean> =>
  typeof createImageBitmap !== 'function' ||
  createImageBitmap(file).then(
    (picture) => {
      picture.close();
      return true;
    },
    () => false,
  );
