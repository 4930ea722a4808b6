import { getHTMLFromFragment, type Editor, type JSONContent } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import { sanitizeEmailHtml, sanitizeRichTextHtml } from '../sanitize';
import { isPlainText, textToHtml } from '../sanitize/plain-text';
import { withDirections } from '../sanitize/with-directions';
import type { RichTextEditorProps } from './editor-props';
import { aroundTables, isKept } from './kept-tables';
import { inLook, looksAround, withLooks, withPlainColours } from './kept-looks';
import { linesInParagraphs } from './lines-in-paragraphs';
import { digitsAsSigns } from './raised-digits';
import { tablesAsLines } from './table-lines';

/** Between a stored mail and the engine: each step puts one thing into the terms of the other side. */
type Step = (html: string) => string;
const inTurn =
  (...steps: Step[]): Step =>
  (html) =>
    steps.reduce((text, step) => step(text), html);

/** An empty line of the engine has no height in a mail program, unless there is a break in it. */
const withEmptyLines = (html: string): string =>
  html.replace(/<(p|h[1-3])\b([^>]*)> *<\/\1>/g, '<$1$2><br></$1>');
const readEmptyLines = (html: string): string =>
  html.replace(/<(p|div)( dir="rtl")?><br\s*\/?><\/\1>/g, '<p$2></p>');

/** A break that ends a block is not seen in a mail, while the engine shows the line that it begins. */
const LAST_BREAK = /<br\s*\/?>(?=(?:<\/(?:a|b|em|i|s|span|strong|u)>)*(?:<\/(?:p|div|li|h[1-6])>|<[uo]l\b))/g;
const withLastLines = (html: string): string => html.replace(LAST_BREAK, '<br><br>');
/** Without a text of its own, an item that holds a list would end the list that it stands in. */
const readLastLines = (html: string): string =>
  html.replace(LAST_BREAK, '').replace(/(<li\b[^>]*>)\s*(?=<[uo]l\b)/g, '$1<p></p>');

/** In the engine a picture has a line of its own: the paragraph that it began would stay above it as an empty one. */
const withFreePictures = (html: string): string =>
  html.replace(/<p\b([^>]*)>(\s*(?:<(?:a|span)\b[^>]*>\s*)*<img\b[\s\S]*?)<\/p>/gi, '<div$1>$2</div>');

/** Foreign HTML in what the engine knows, without loss of sense. `hasRows`: the stored form has rows for lines, no tables. */
export function asEngineHolds(html: string, hasRows = false): string {
  if (hasRows) return withFreePictures(tablesAsLines(digitsAsSigns(html)));
  return aroundTables(
    tablesAsLines(html, isKept),
    inTurn(digitsAsSigns, linesInParagraphs, withFreePictures),
  );
}

/** Several blanks in a row would be one in the mail. */
const withAllBlanks = (html: string): string => html.replace(/ (?= )/g, '&nbsp;');

/** The engine puts a paragraph into every list item; mail programs would draw its distances. */
const withPlainItems = (html: string): string =>
  html
    .replace(/<li><p( style="[^"]*")?><\/p>(?=<[uo]l)/g, '<li$1><br>')
    .replace(/<li><p( style="[^"]*")?>((?:(?!<\/p>)[\s\S])*)<\/p>(?=<\/li>|<[uo]l)/g, '<li$1>$2');

/** In the editor a picture has a line of its own. Bare, two would stand side by side in the mail. */
const withPictureLines = (html: string): string =>
  html.replace(/(?:<a\b[^>]*>)?<img\b[^>]*>(?:<\/a>)?/g, (picture) => {
    const [side = ''] = /text-align: ?\w+/.exec(picture) ?? [];
    return `<p${side && ` style="${side};"`}>${picture}</p>`;
  });

const asMailProgramsDraw = inTurn(
  withAllBlanks,
  withLastLines,
  withPlainItems,
  withEmptyLines,
  withPictureLines,
  withDirections,
  withPlainColours,
);

/** The engine never changes a block, it replaces it: in a long mail all but one are known from the letter before. */
const written = new WeakMap<Node, { clean: typeof sanitizeEmailHtml; html: string }>();
function writeBlock(block: Node, clean: typeof sanitizeEmailHtml): string {
  const known = written.get(block);
  if (known?.clean === clean) return known.html;
  const html = clean(
    aroundTables(getHTMLFromFragment(Fragment.from(block), block.type.schema), asMailProgramsDraw),
  );
  written.set(block, { clean, html });
  return html;
}

function writeBlocks(doc: Node, clean: typeof sanitizeEmailHtml): string {
  const { children } = doc;
  const [before, last] = [undefined, ...children].slice(-2);
  // The engine keeps an empty line after a last block that is no paragraph, to type in; it is not content.
  const isTypingLine = last?.type.name === 'paragraph' && !last.childCount && before?.type !== last.type;
  const looks = looksAround(doc);
  return children
    .slice(0, isTypingLine ? -1 : undefined)
    .map((block, index) => writeBlock(inLook(block, looks[index] ?? ''), clean))
    .join('');
}

/** How the owner of a text stores it, and how the engine has it. */
export function storedContent({
  contentConverter: converter,
  sanitize,
}: Pick<RichTextEditorProps, 'contentConverter' | 'sanitize'>) {
  const clean = sanitize === false ? sanitizeRichTextHtml : sanitizeEmailHtml;
  // Read as HTML, plain text would lose its lines and every address in angle brackets.
  const fromText = (stored: string) => (isPlainText(stored) ? textToHtml(stored) : clean(stored));
  return {
    clean: converter ? undefined : clean,
    read: (stored: string): JSONContent | string =>
      converter
        ? converter.toDoc(stored)
        : aroundTables(asEngineHolds(withLooks(fromText(stored))), inTurn(readEmptyLines, readLastLines)),
    write: (editor: Editor): { html: string; warnings: string[] } =>
      converter
        ? converter.fromDoc(editor.getJSON())
        : {
            html: writeBlocks(editor.state.doc, clean),
            warnings: [],
          },
    /** A stored text as `write` would give it, where that can be told without opening it. */
    normalized: (stored: string): string => (converter ? stored : fromText(stored)),
  };
}
