import { readOpeningTag, rewriteTags } from '../sanitize/tag-reader';
import { isSigimgSrc } from '../signature/stored-image';

const escapeAttributeValue = (value: string): string =>
  value
    .replace(/&(?!(?:#\d+|#x[\da-f]+|[a-z][a-z\d]*);)/gi, '&amp;')
    .replaceAll('"', '&quot;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;');

/**
 * Replaces stored image sources by addresses. Sources that cannot be resolved stay unchanged, except references to uploaded images,
 * which the browser would request.
 */
export const resolveRichTextImageSources = (html: string, resolve: (src: string) => string): string =>
  rewriteTags(html, /<img\b/gi, (tag) => {
    const src = readOpeningTag(tag, 0).attributes.find(({ name, value }) => name === 'src' && value);
    const stored = src?.value?.trim() ?? '';
    const address = resolve(stored);
    if (!src || address === stored || (!address && !isSigimgSrc(stored))) return tag;
    return `${tag.slice(0, src.start)} src="${escapeAttributeValue(address)}"${tag.slice(src.end)}`;
  });
