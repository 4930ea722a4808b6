export { apiCall, type ApiRequest } from './api-call';
export { ApiFailure, type ApiResult, type FailedResult, type GoodResult } from './api-result';
export { STORAGE_BASE_URL, WEB_API_BASE_URL } from './base-addresses';
export { JSON_TYPE, sendChange } from './change';
export { clearDeviceInfoCache, getCachedDeviceInfoHeaders } from './device/device-headers';
export * from './device/privacy-consent';
export { buildPublicObjectUrl, PUBLIC_RESOURCE_BUCKET } from './object-paths';
export { downloadFile } from './object-download';
export { uploadFile, uploadFileWithProgress } from './object-upload';
export { UPLOAD_BROKEN } from './send-upload';
export type { Query, QueryValue } from './query';
export {
  mergeBrokenRead,
  readAllPages,
  wholeList,
  type PagedRead,
  type PagedReadOptions,
} from './read-all-pages';
export { readBody, readList } from './read-response';
export { checkAndHandleToken } from './session-check';
export {
  buildAgentResourcePath,
  generateUniquePath,
  validateFileSize,
  validateFileType,
} from './upload-rules';
export { setUnauthorizedHandler } from './unauthorized';
export { getUserInfo, updateUserInfo } from './user-info';
