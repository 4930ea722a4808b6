import type { Editor, JSONContent } from '@tiptap/core';
import type { Node, Schema } from '@tiptap/pm/model';
import { sanitizeEmailHtml, sanitizeRichTextHtml } from '../sanitize';
import { purifyElement } from '../sanitize/mail-purifier';
import { isPlainText, textToHtml } from '../sanitize/plain-text';
import type { RichTextEditorProps } from './editor-props';
import { fromMail } from './from-mail';
import { spacedItems } from './from-mail/spaced-items';
import { withLastLine } from './nodes/last-line';
import { parserOf } from './nodes/parser';
import { createMailWriter } from './to-mail/write-mail';

function readMail(html: string, schema: Schema): Node {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  spacedItems(body);
  fromMail(body);
  return withLastLine(parserOf(schema).parse(body));
}

const write = createMailWriter(purifyElement);

function writeBlocks({ children }: Node): string {
  const [before, last] = [undefined, ...children].slice(-2);
  // The engine keeps an empty line after a last block that is no paragraph, to type in; it is not content.
  const isTypingLine = last?.type.name === 'paragraph' && !last.childCount && before?.type !== last.type;
  return children
    .slice(0, isTypingLine ? -1 : undefined)
    .map(write)
    .join('');
}

type StoredForm = Pick<RichTextEditorProps, 'contentConverter' | 'sanitize'>;

/** A form of its own tells by itself what it takes. */
export const cleanerOf = ({ contentConverter, sanitize }: StoredForm) =>
  contentConverter ? undefined : sanitize === false ? sanitizeRichTextHtml : sanitizeEmailHtml;

/** How the owner of a text stores it, and how the engine has it. */
export function storedContent(form: StoredForm) {
  const { contentConverter: converter } = form;
  const clean = cleanerOf(form) ?? sanitizeEmailHtml;
  // Read as HTML, plain text would lose its lines and every address in angle brackets.
  const fromText = (stored: string) => (isPlainText(stored) ? textToHtml(stored) : clean(stored));
  return {
    read: (stored: string, schema: Schema): JSONContent =>
      converter ? converter.toDoc(stored) : (readMail(fromText(stored), schema).toJSON() as JSONContent),
    write: (editor: Editor): { html: string; warnings: string[] } =>
      converter ? converter.fromDoc(editor.getJSON()) : { html: writeBlocks(editor.state.doc), warnings: [] },
    /** A stored text as `write` would give it, where that can be told without opening it. */
    normalized: (stored: string): string => (converter ? stored : fromText(stored)),
  };
}
