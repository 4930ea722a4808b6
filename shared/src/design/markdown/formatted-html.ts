import { Parser, Renderer, type MarkedOptions, type Tokens } from 'marked';
import { escapeHtml, sanitizeEmailHtml } from '@/design/mail-html/sanitize';
import { parseBlocks, readDefinitions } from './parse';

/** Mail programs draw no lines around cells of their own, and read the end of a line as a blank. */
class MailRenderer extends Renderer {
  override text(token: Tokens.Text | Tokens.Escape): string {
    return super.text(token).replaceAll('\n', '<br>');
  }
  override table(token: Tokens.Table): string {
    return super.table(token).replace('<table>', '<table border="1" cellspacing="0" cellpadding="6">');
  }
}

const OPTIONS = {
  gfm: true,
  extensions: {
    renderers: { formula: ({ raw }: Tokens.Generic) => escapeHtml(raw) },
    childTokens: {},
  },
} as unknown as MarkedOptions;

/** A markdown text as other programs take it from the clipboard. Nothing of it is drawn here. */
export function formattedHtml(markdown: string): string {
  const tokens = parseBlocks(markdown, readDefinitions(markdown));
  return sanitizeEmailHtml(new Parser({ ...OPTIONS, renderer: new MailRenderer() }).parse(tokens));
}
