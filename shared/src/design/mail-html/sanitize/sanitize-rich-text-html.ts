import { escapeHtml } from './escape-html';
import { limitElements } from './limit-elements';
import { decodeEntities } from './named-entities';
import { stripSelfTracking } from './strip-self-tracking';
import { readOpeningTag, rewriteTags, tagEnd } from './tag-reader';

const MAX_ROUNDS = 6;
const ADDRESSES = new Set(['href', 'src', 'xlink:href', 'formaction', 'action']);

/** Removes the doctype and the `html`, `head` and `body` tags around the content. */
function stripDocumentWrapper(html: string): string {
  const text = html.trim().replace(/^<!doctype\b[^>]*>\s*/i, '');
  const inDocument = text.replace(/^<html\b[^>]*>\s*(?:<head\b[^>]*>[\s\S]*?<\/head\s*>\s*)?/i, '');
  const body = /^<body\b[^>]*>/i.exec(inDocument);
  const end = (inDocument === text ? /<\/body\s*>$/i : /<\/body\s*>\s*<\/html\s*>$/i).exec(inDocument);
  return body && end ? inDocument.slice(body[0].length, end.index).trim() : text;
}

function removeWholeElements(html: string): string {
  const opening = /<\s*(script|style|iframe|title)\b/gi;
  const unclosed = new Set<string>();
  let result = '';
  let done = 0;
  for (let match = opening.exec(html); match; match = opening.exec(html)) {
    const name = (match[1] ?? '').toLowerCase();
    if (unclosed.has(name)) continue;
    const closing = new RegExp(`<\\s*/\\s*${name}\\s*>`, 'gi');
    closing.lastIndex = Math.max(tagEnd(html, match.index), opening.lastIndex);
    if (!closing.test(html)) {
      unclosed.add(name);
      continue;
    }
    result += html.slice(done, match.index);
    done = closing.lastIndex;
    opening.lastIndex = done;
  }
  return result + html.slice(done);
}

/** Whether an address would run code in the browser, which ignores spaces and control characters in it. */
function runsCode(value: string): boolean {
  // oxlint-disable-next-line no-control-regex
  const plain = decodeEntities(value).replace(/[\s\u0000-\u001f\u007f]+/g, '');
  return /^(?:javascript:|vbscript:|data:text\/html)/i.test(plain);
}

function dropActiveAttributes(tag: string): string {
  let result = '';
  let done = 0;
  for (const { name, value, start, end } of readOpeningTag(tag, 0).attributes) {
    // Removing an attribute before a name that starts with "=" would turn that name into a value.
    const active = /^(?:on[a-z]|=)/.test(name) || (ADDRESSES.has(name) && runsCode(value ?? ''));
    if (!active) continue;
    result += tag.slice(done, start) + (/[\s/>]/.test(tag[end] ?? '>') ? '' : ' ');
    done = end;
  }
  return result + tag.slice(done);
}

const clean = (html: string): string =>
  limitElements(
    rewriteTags(
      rewriteTags(
        removeWholeElements(html),
        /<\s*(?:\/\s*)?(?:script|style|iframe|title|link|meta|base)\b/gi,
        () => '',
      ),
      /<[a-z]/gi,
      dropActiveAttributes,
    ),
  ).trim();

/**
 * The first pass of sanitizing: removes own tracking, the document wrapper, scripts, styles, frames, event attributes
 * and addresses that run code. Not sufficient for rendering; use `sanitizeEmailHtml`.
 */
export function sanitizeRichTextHtml(html: string): string {
  let text = stripDocumentWrapper(stripSelfTracking(html));
  // Removing a tag can create a new one from the text around it, so this repeats until nothing changes.
  for (let round = 0; round < MAX_ROUNDS; round += 1) {
    const next = clean(text);
    if (next === text) return text;
    text = next;
  }
  return clean(text) === text ? text : escapeHtml(text);
}
