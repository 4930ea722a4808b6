export const toDataUrl = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(reader.error));
    reader.readAsDataURL(file);
  });

const PIXELS = /^image\/(?!svg)/i;

/**
 * Returns an address for showing a stored picture; release it with `URL.revokeObjectURL`. Only a picture made of
 * pixels gets an object URL: others can contain scripts, which would run as the client in a tab of their own.
 */
export const pictureAddress = async (picture: Blob): Promise<string> =>
  PIXELS.test(picture.type) ? URL.createObjectURL(picture) : toDataUrl(picture);
