/** The code that sends messages and streams answers, loaded after the first screen. */
export { openConnection } from './open-connection';
export { resend } from './resend';
export { followWindows } from './send-once';
export { sendMessage } from './send-message';
export { stopAnswer } from './stop-answer';
