import { decodeEntities } from './named-entities';
import { readOpeningTag, rewriteTags, type TagAttribute } from './tag-reader';

/** The service's own open and click tracking, on whatever host it is served. */
export const SELF_TRACKING_PATH_RE = /^https?:\/\/[^/?#]+\/web\/tracking\/(?:open|click)(?:[/?#]|$)/i;

const address = (attribute: TagAttribute): string => decodeEntities(attribute.value ?? '').trim();

/** Attributes with this name or with it as suffix, such as data-src; exact matches first. */
function attributesNamed(tag: string, name: string): TagAttribute[] {
  const { attributes } = readOpeningTag(tag, 0);
  const like = attributes.filter((item) => item.value !== undefined && item.name.endsWith(`-${name}`));
  return [...attributes.filter((item) => item.value !== undefined && item.name === name), ...like];
}

/** The target of a click-tracking address, if it is a web page. */
function clickTarget(tracked: string): string | undefined {
  const parameters = (tracked.split('?')[1] ?? '').split('&').map((pair) => pair.split('='));
  const written = parameters.find(([name]) => name === 'to')?.[1] ?? '';
  let target = written;
  try {
    target = decodeURIComponent(written.replaceAll('+', ' '));
  } catch {
    // Invalid encoding: uses the raw value.
  }
  target = target.trim();
  return /^https?:\/\//i.test(target) ? target : undefined;
}

function untrackLinks(html: string): string {
  const closing = /<\/a>/gi;
  let closed = true;
  return rewriteTags(html, /<a\b/gi, (tag, end) => {
    const href = attributesNamed(tag, 'href')[0];
    if (!closed || !href || !SELF_TRACKING_PATH_RE.test(address(href))) return tag;
    closing.lastIndex = end;
    const close = closing.exec(html);
    closed = close !== null;
    if (!close) return tag;
    const content = html.slice(end, close.index);
    const target = clickTarget(address(href));
    if (target === undefined) return { text: content, end: closing.lastIndex };
    const before = tag.slice(href.start).match(/^[\s/]*/)?.[0] ?? '';
    const link = `${before}${href.name}="${target.replaceAll('"', '&quot;')}"`;
    return {
      text: `${tag.slice(0, href.start)}${link}${tag.slice(href.end)}${content}</a>`,
      end: closing.lastIndex,
    };
  });
}

/**
 * Removes the service's own tracking: tracking pixels, and redirects of links. Otherwise opening a mail here would be
 * counted.
 */
export function stripSelfTracking(html: string): string {
  if (!html.includes('/web/tracking/')) return html;
  const withoutPictures = rewriteTags(html, /<img\b/gi, (tag) =>
    attributesNamed(tag, 'src').some((src) => SELF_TRACKING_PATH_RE.test(address(src))) ? '' : tag,
  );
  return untrackLinks(withoutPictures);
}
