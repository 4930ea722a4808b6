export { ERROR_COPY, type ErrorKind } from './error-copy';
export { isUserReadableText } from './readable-text';
export { formatOpsApiError, reasonOf, toUserMessage, type UserMessage } from './to-user-message';
