export { arrayBufferToBase64, base64ToUint8Array } from './base64';
export { changedFileText } from './changed-file';
export { isPicture } from './is-picture';
export {
  pickFiles,
  pickFilesNative,
  pickFilesWeb,
  type PickFilesOptions,
  type PickFilesResult,
} from './pick-files';
export { saveFileCrossPlatform, saveFileFromArrayBuffer, type Saved } from './save-file';
export { pickedAssetsToFiles, uriToFile, type PickedAsset } from './to-file';
