import { Parser, Renderer, type MarkedOptions, type Token, type Tokens } from 'marked';
import { escapeHtml, sanitizeEmailHtml } from '@/design/mail-html/sanitize';
import { spreadsheetFormat } from '@/design/values/spreadsheet';
import { readHtmlTable, type HtmlTable } from './html-table';
import { IMAGE_ADDRESS, parseHtmlText } from './inline';
import { resolveExternalHref } from './links';
import { parseInline } from './parse';
import { readDocument } from './read-document';
import { sourceNumber } from './references';
import { isTag } from './tags';

const TABLE = '<table border="1" cellspacing="0" cellpadding="6">';

/** Renders HTML for mail programs, which need explicit table borders and `<br>` for line breaks. */
class MailRenderer extends Renderer {
  override text(token: Tokens.Text | Tokens.Escape): string {
    return super.text(token).replaceAll('\n', '<br>');
  }
  override html({ block, text }: Tokens.HTML | Tokens.Tag): string {
    const table = block ? readHtmlTable(text) : null;
    if (table) return this.#htmlTable(table);
    return text
      .replaceAll(/<[^<>]*>/g, (tag) => (isTag(tag) ? tag : escapeHtml(tag)))
      .replaceAll(/<table\b[^>]*>/gi, TABLE);
  }
  /** Its cells are written like those of a markdown table. */
  #htmlTable({ others, rows }: HtmlTable): string {
    const around = parseHtmlText(others);
    const toCell = ({ content, isHead, colSpan = 1, rowSpan = 1 }: HtmlTable['rows'][number][number]) =>
      this.tablecell({ text: content, tokens: parseInline(content), header: isHead, align: null }).replace(
        /^<t[dh]/,
        `$& colspan="${colSpan}" rowspan="${rowSpan}"`,
      );
    return [
      around.length ? `<p>${this.parser.parseInline(around)}</p>` : '',
      TABLE,
      ...rows.map((cells) => `<tr>${cells.map(toCell).join('')}</tr>`),
      '</table>',
    ].join('');
  }
  override table(token: Tokens.Table): string {
    return super.table(token).replace('<table>', TABLE);
  }
  override image(token: Tokens.Image): string {
    return IMAGE_ADDRESS.test(token.href) ? super.image(token) : escapeHtml(token.text);
  }
  override link(token: Tokens.Link): string {
    const href = resolveExternalHref(token.href);
    // Links to stored files work only in this client.
    if (!href) return this.parser.parseInline(token.tokens);
    const number = sourceNumber(token.text);
    const tokens: Token[] = number ? [{ type: 'text', raw: number, text: number }] : token.tokens;
    return super.link({ ...token, href, tokens });
  }
  override def({ tag, href, title }: Tokens.Def): string {
    const number = sourceNumber(tag);
    return number ? `<p>${number} ${escapeHtml(title ? `${title} ${href}` : href)}</p>` : '';
  }
  override tablecell(token: Tokens.TableCell): string {
    // Spreadsheets would otherwise put each line of a cell into its own row.
    return super.tablecell(token).replaceAll(/<br *\/?>/g, '<br style="mso-data-placement:same-cell">');
  }
  /** Input elements would be removed by the sanitizer. */
  override checkbox({ checked }: Tokens.Checkbox): string {
    return checked ? '☑ ' : '☐ ';
  }
}

const OPTIONS = {
  gfm: true,
  extensions: {
    renderers: { formula: ({ raw }: Tokens.Generic) => escapeHtml(raw) },
    childTokens: {},
  },
} as unknown as MarkedOptions;

/** Matches blocks whose first letter is Arabic or Hebrew; tags, symbols and numbers before it are ignored. */
const RIGHT_TO_LEFT_BLOCK =
  /<((?:p|h[1-6]|ul|ol)(?: style="[^"]*")?)>(?=(?:<(?!\/(?:p|h[1-6]|ul|ol)>)[^>]*>|&\w+;|[^<&\p{L}])*(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}])/gu;

/** Sets the missing direction of right-to-left blocks, as in the client. */
const addTextDirections = (html: string): string => html.replace(RIGHT_TO_LEFT_BLOCK, '<$1 dir="rtl">');

/**
 * Prevents spreadsheets from converting cells. Their texts are read from the parsed page, as tags and encoded characters
 * can hide the start of a formula.
 */
function markCells(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const cell of body.querySelectorAll('td, th')) {
    const format = spreadsheetFormat(cell.textContent.trim());
    if (format) cell.setAttribute('style', format);
  }
  return body.innerHTML;
}

/** Converts markdown to sanitized HTML for the clipboard. */
export function formattedHtml(markdown: string): string {
  const parser = new Parser({ ...OPTIONS, renderer: new MailRenderer() });
  return addTextDirections(markCells(sanitizeEmailHtml(parser.parse(readDocument(markdown)))));
}
