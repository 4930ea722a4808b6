export { escapeHtml } from './escape-html';
export { htmlToDisplayText } from './html-to-display-text';
export { htmlToPlainText } from './html-to-plain-text';
export { isRichTextHtml } from './is-rich-text-html';
export { decodeEntities, NAMED_ENTITIES } from './named-entities';
export { htmlToText, textToShow } from './plain-text';
export { sanitizeEmailHtml } from './sanitize-email-html';
export { sanitizeRichTextHtml } from './sanitize-rich-text-html';
export { SELF_TRACKING_PATH_RE, stripSelfTracking } from './strip-self-tracking';
