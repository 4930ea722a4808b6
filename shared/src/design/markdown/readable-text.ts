import { digitsAsSigns } from '@/design/mail-html/editor/raised-digits';

const BLOCKS = 'p,div,h1,h2,h3,h4,h5,h6,ul,ol,table,pre,blockquote,hr';

const bare = (address: string) => address.replace(/^(?:mailto:|tel:|https?:\/\/)/i, '').replace(/\/$/, '');

/** Who cannot press a link needs its address; the numbers of sources would bury the text under theirs. */
function withAddress(link: HTMLAnchorElement, text: string): string {
  const address = link.getAttribute('href') ?? '';
  const isTold = /^\[\d+\]$/.test(text) || bare(address) === bare(text);
  return isTold ? text : `${text} (${address})`;
}

function lineOf(node: Node): string {
  if (!(node instanceof Element)) return (node.textContent ?? '').replaceAll(/\s+/g, ' ');
  if (node.localName === 'br') return '\n';
  const text = [...node.childNodes].map(lineOf).join('');
  if (node instanceof HTMLAnchorElement) return withAddress(node, text);
  return node instanceof HTMLImageElement ? node.alt : text;
}

function itemsOf(list: Element): string {
  const first = Number(list.getAttribute('start') ?? 1);
  const items = [...list.children].map((item, at) => {
    const mark = list.localName === 'ol' ? `${first + at}. ` : '• ';
    return mark + blocksOf(item).join('\n').replaceAll('\n', '\n   ');
  });
  return items.join('\n');
}

function blocksOf(parent: Element): string[] {
  const blocks: string[] = [];
  let line = '';
  const end = () => {
    const text = line.replaceAll(/ *\n */g, '\n').trim();
    if (text) blocks.push(text);
    line = '';
  };
  for (const node of parent.childNodes) {
    if (!(node instanceof Element && node.matches(BLOCKS))) {
      line += lineOf(node);
      continue;
    }
    end();
    if (/^[uo]l$/.test(node.localName)) blocks.push(itemsOf(node));
    else if (node instanceof HTMLTableElement)
      blocks.push(
        [...node.rows]
          .map(({ cells }) =>
            [...cells].map((cell) => blocksOf(cell).join(' ').replaceAll('\n', ' ')).join('\t'),
          )
          .join('\n'),
      );
    else if (node.localName === 'pre') blocks.push(node.textContent.trimEnd());
    else if (node.localName === 'hr') blocks.push('———');
    else blocks.push(...blocksOf(node));
  }
  end();
  return blocks;
}

/**
 * A formatted text for programs that take no form, messengers above all: as it reads on the screen. Markdown's own marks
 * would stand in the message to a customer.
 */
export const readableText = (html: string): string =>
  blocksOf(new DOMParser().parseFromString(digitsAsSigns(html), 'text/html').body).join('\n\n');
