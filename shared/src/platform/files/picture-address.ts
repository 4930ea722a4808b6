import { arrayBufferToBase64 } from './base64';

const PIXELS = /^image\/(?!svg)/i;

/**
 * Returns an address for showing a stored picture; release it with `URL.revokeObjectURL`. Only a picture made of
 * pixels gets an object URL: others can contain scripts, which would run as the client in a tab of their own.
 */
export async function pictureAddress(picture: Blob): Promise<string> {
  if (PIXELS.test(picture.type)) return URL.createObjectURL(picture);
  return `data:${picture.type};base64,${arrayBufferToBase64(await picture.arrayBuffer())}`;
}
