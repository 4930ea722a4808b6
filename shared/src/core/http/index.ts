export * from './account-calls';
export { apiCall, callWith, jsonRequest, publicCall, type ApiRequest } from './api-call';
export { ApiFailure, type ApiResult, type FailedResult, type GoodResult } from './api-result';
export {
  STORAGE_BASE_URL,
  SUPABASE_API_BASE_URL,
  WEB_API_BASE_URL,
  WINDMILL_API_BASE_URL,
  type RequestTarget,
} from './base-addresses';
export * from './content-calls';
export {
  clearDeviceInfoCache,
  getCachedDeviceInfoHeaders,
  getDeviceInfoHeaders,
  getMinimalDeviceInfoHeaders,
  type DeviceHeaders,
} from './device/device-headers';
export { getNativeDeviceId, getWebDeviceId } from './device/device-id';
export { getNativeDeviceDetail, getWebDeviceDetail, type DeviceInfo } from './device/device-info';
export * from './device/privacy-consent';
export { parseOSFromUserAgent } from './device/user-agent';
export { buildPublicObjectUrl, buildStorageUploadUrl, PUBLIC_RESOURCE_BUCKET } from './object-paths';
export { downloadFile } from './object-download';
export * from './object-transfer';
export type { Query, QueryValue } from './query';
export {
  mergeBrokenRead,
  readAllPages,
  wholeList,
  type PagedRead,
  type PagedReading,
} from './read-all-pages';
export { readBody, readList, wholeBody } from './read-response';
export { checkAndHandleToken } from './session-check';
export {
  buildAgentResourcePath,
  generateUniquePath,
  validateFileSize,
  validateFileType,
} from './upload-rules';
export { clearTokenStorage, setUnauthorizedHandler, type UnauthorizedHandler } from './unauthorized';
