import { LINK_STYLE } from './canonical-rows';
import { scanTags, type ScannedTag } from './html-tree';
import { isWritableLink } from './is-writable-link';

const SUPPORTED_TAGS = new Set('p div br span strong b em i u s strike'.split(' '));
const LINK_DECLARATIONS = new Set(LINK_STYLE.split(';'));
/** Margins and paddings of 0, which match the lines in the editor. */
const ZERO_MARGIN = /^(?:margin|padding)(?:-\w+)?:0(?:px)?$/;

const declarations = (style = ''): string[] =>
  style
    .split(';')
    .map((item) => item.replace(/\s+/g, '').toLowerCase())
    .filter(Boolean);

function isSupported({ name, closing, attrs }: ScannedTag): boolean {
  if (closing) return true;
  const styles = declarations(attrs['style']);
  if (name === 'a')
    return (
      (!attrs['href'] || isWritableLink(attrs['href'])) && styles.every((item) => LINK_DECLARATIONS.has(item))
    );
  return (
    SUPPORTED_TAGS.has(name) &&
    !attrs['align'] &&
    styles.every((item) => name !== 'span' && ZERO_MARGIN.test(item))
  );
}

/** Whether the editor supports all links, images and styles of inline HTML. */
export const isFullyEditable = (html: string): boolean =>
  !html.includes('<!--') && scanTags(html).every(isSupported);
