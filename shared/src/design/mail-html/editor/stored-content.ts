import type { Editor, JSONContent } from '@tiptap/core';
import type { Node, Schema } from '@tiptap/pm/model';
import { sanitizeEmailHtml, sanitizeRichTextHtml } from '../sanitize';
import { purifyElement } from '../sanitize/mail-purifier';
import { isPlainText, textToHtml } from '../sanitize/plain-text';
import type { RichTextEditorProps } from './editor-props';
import { inlinePageStyles } from './inline-page-styles';
import { fromMail } from './from-mail';
import { addListItemMargins } from './from-mail/list-item-margins';
import { addTrailingParagraph } from './nodes/trailing-paragraph';
import { parserOf } from './nodes/parser';
import { createMailWriter } from './to-mail/write-mail';

function readMail(html: string, schema: Schema): Node {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  addListItemMargins(body);
  fromMail(body);
  return addTrailingParagraph(parserOf(schema).parse(body));
}

const write = createMailWriter(purifyElement);

function writeBlocks({ children }: Node): string {
  const [before, last] = [undefined, ...children].slice(-2);
  // The empty paragraph that the editor adds after the last block is not stored.
  const isTrailingParagraph =
    last?.type.name === 'paragraph' && !last.childCount && before?.type !== last.type;
  return children
    .slice(0, isTrailingParagraph ? -1 : undefined)
    .map(write)
    .join('');
}

type StoredForm = Pick<RichTextEditorProps, 'contentConverter' | 'sanitize'>;

/** The sanitizer for mail HTML; a `contentConverter` only reads supported content and needs none. */
export const getSanitizer = ({ contentConverter, sanitize }: StoredForm) =>
  contentConverter ? undefined : sanitize === false ? sanitizeRichTextHtml : sanitizeEmailHtml;

/** Functions to convert between the stored text and the document. */
export function storedContent(form: StoredForm) {
  const { contentConverter: converter } = form;
  const clean = getSanitizer(form) ?? sanitizeEmailHtml;
  // Parsed as HTML, plain text would lose its line breaks and addresses in angle brackets.
  const fromText = (stored: string) =>
    isPlainText(stored) ? textToHtml(stored) : clean(inlinePageStyles(stored));
  return {
    read: (stored: string, schema: Schema): JSONContent =>
      converter ? converter.toDoc(stored) : (readMail(fromText(stored), schema).toJSON() as JSONContent),
    write: (editor: Editor): { html: string; warnings: string[] } =>
      converter ? converter.fromDoc(editor.getJSON()) : { html: writeBlocks(editor.state.doc), warnings: [] },
    /** The stored text in the format of `write`, as far as possible without parsing it to a document. */
    normalized: (stored: string): string => (converter ? stored : fromText(stored)),
  };
}
