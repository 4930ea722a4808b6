/** Whether a file holds a picture that programs can draw: photos of phones are often only renamed to ".jpg". */
export const isPicture = async (file: Blob): Promise<boolean> =>
  typeof createImageBitmap !== 'function' ||
  createImageBitmap(file).then(
    (picture) => {
      picture.close();
      return true;
    },
    () => false,
  );
