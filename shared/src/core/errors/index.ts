export { isUserReadableText } from './readable-text';
export { formatOpsApiError, reasonOf, toUserMessage } from './to-user-message';
