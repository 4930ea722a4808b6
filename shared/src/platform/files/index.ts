export { arrayBufferToBase64, base64ToUint8Array } from './base64';
export { getChangedFileError } from './changed-file';
export { isValidImage } from './is-valid-image';
export { pickFiles, pickFilesWeb, type PickFilesResult } from './pick-files';
export { saveFileCrossPlatform, saveFileFromArrayBuffer, type Saved } from './save-file';
export { pickedAssetsToFiles, uriToFile } from './to-file';
