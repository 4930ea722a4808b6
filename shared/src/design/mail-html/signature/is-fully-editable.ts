import { LINK_STYLE } from './canonical-rows';
import { scanTags, type ScannedTag } from './html-tree';
import { isWritableLink } from './is-writable-link';

const PLAIN = new Set('p div br span strong b em i u s strike'.split(' '));
const LINK_DECLARATIONS = new Set(LINK_STYLE.split(';'));
/** Lines of one paragraph stand without a gap, as these do. */
const NO_GAP = /^(?:margin|padding)(?:-\w+)?:0(?:px)?$/;

const declarations = (style = ''): string[] =>
  style
    .split(';')
    .map((item) => item.replace(/\s+/g, '').toLowerCase())
    .filter(Boolean);

function isKept({ name, closing, attrs }: ScannedTag): boolean {
  if (closing) return true;
  const styles = declarations(attrs['style']);
  if (name === 'a')
    return (
      (!attrs['href'] || isWritableLink(attrs['href'])) && styles.every((item) => LINK_DECLARATIONS.has(item))
    );
  return PLAIN.has(name) && !attrs['align'] && styles.every((item) => name !== 'span' && NO_GAP.test(item));
}

/** Whether the editor can take this inline HTML over without losing a link, a picture or a style. */
export const isFullyEditable = (html: string): boolean =>
  !html.includes('<!--') && scanTags(html).every(isKept);
