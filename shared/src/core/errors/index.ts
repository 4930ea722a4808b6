export { ERROR_COPY, type ErrorKind } from './error-copy';
export { inOwnWords, reasonOf } from './own-words';
export { isUserReadableText } from './readable-text';
export { formatOpsApiError, toUserMessage, type UserMessage } from './to-user-message';
