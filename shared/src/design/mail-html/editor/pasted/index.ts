import { Extension } from '@tiptap/core';
import { DOMParser as EngineParser, type ParseOptions, type Schema, type Slice } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { limitMarks } from '@/platform/limit-marks';
import { limitElements } from '../../sanitize';
import { COPIED_HERE } from '../copied-lines';
import { containsBlocks, combineSteps } from '../dom';
import { fromMail } from '../from-mail';
import { parserOf } from '../nodes/parser';
import { addTableBorders } from './table-borders';
import { convertWordHtml } from './from-word';
import { joinLines } from './join-lines';
import { removeLocalImages, replaceEmojiImages, resolveSignatureImages, separateImages } from './images';
import { replaceRaisedDigits } from './raised-digits';
import { flattenLayoutTables, flattenTables } from './flatten-tables';
import { removeBlockFormatting, removeInlineFormatting } from './remove-formatting';
import { convertStyledBlocks, convertTypedLines } from './styled-blocks';

const FROM_SIGNATURE = '[data-sig-layout],[data-sig-raw],[data-sig-spacer]';

const fromOtherPrograms = combineSteps(replaceEmojiImages, convertWordHtml);
const toMailText = combineSteps(
  removeLocalImages,
  resolveSignatureImages,
  replaceRaisedDigits,
  flattenLayoutTables,
  joinLines,
  separateImages,
  addTableBorders,
  removeBlockFormatting,
  fromMail,
  removeInlineFormatting,
);
const fromThisMail = combineSteps(resolveSignatureImages, fromMail);
/** For signatures, which store a row for each line and have no tables. */
const toRows = combineSteps(removeLocalImages, replaceRaisedDigits, flattenTables, unwrapPictures);

/** Removes paragraphs that only contain images: as images are blocks, an empty paragraph would remain above. */
function unwrapPictures(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll('p'))
    if (paragraph.querySelector('img') && !paragraph.textContent.trim())
      paragraph.replaceWith(...paragraph.childNodes);
}

/**
 * Wraps HTML of other programs in a `<template>`. Otherwise the engine would apply its style sheet to the elements and
 * drop the styles that only Word supports.
 */
const protectPastedHtml = (html: string): string =>
  html.includes(`<!--${COPIED_HERE}-->`) ? html : `<template>${html}</template>`;

function unwrapTemplate(part: HTMLElement): HTMLElement {
  const template = part.querySelector('template');
  if (!template) return part;
  const body = template.content.ownerDocument.createElement('div');
  // Text that contains a closing template tag continues after the template.
  template.replaceWith(template.content);
  body.append(...part.childNodes);
  return body;
}

/**
 * Sanitizes the pasted content. For content copied from inside a table, the engine passes only the inner part; the
 * whole document is sanitized, and the same part returned.
 */
function sanitizePart(part: HTMLElement, sanitize: (html: string) => string): HTMLElement {
  let depth = 0;
  let root = part;
  for (; root.localName !== 'body' && root.parentElement; root = root.parentElement) depth += 1;
  root.innerHTML = sanitize(root.innerHTML);
  let result = root;
  for (; depth > 0 && result.firstElementChild instanceof HTMLElement; depth -= 1)
    result = result.firstElementChild;
  return result;
}

function collapseSpaces(body: HTMLElement): void {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    text.data = text.data.replace(/[ \t\r\n\f]+/g, ' ');
  }
}

/** Sanitizes mail HTML. Signatures have none: their rows only keep the text, links and images of the schema. */
type MailSanitizer = ((html: string) => string) | undefined;

class PastedParser extends EngineParser {
  constructor(
    schema: Schema,
    private readonly sanitizeMail: MailSanitizer,
  ) {
    super(schema, (sanitizeMail ? parserOf(schema) : EngineParser.fromSchema(schema)).rules);
  }
  override parseSlice(content: HTMLElement, options?: ParseOptions): Slice {
    const part = unwrapTemplate(content);
    // Only content of other programs was in a template.
    const isFromEditor = part === content;
    let preserveWhitespace = isFromEditor;
    if (!isFromEditor) {
      convertStyledBlocks(part);
      convertTypedLines(part);
      // The engine would trim text without blocks, and a pasted word would join its neighbour.
      preserveWhitespace = !containsBlocks(part);
      fromOtherPrograms(part);
      if (preserveWhitespace) collapseSpaces(part);
    }
    const settings = { ...options, preserveWhitespace };
    if (!this.sanitizeMail) {
      toRows(part);
      return super.parseSlice(part, settings);
    }
    const isFromMail = isFromEditor && !part.querySelector(FROM_SIGNATURE);
    const body = sanitizePart(part, this.sanitizeMail);
    (isFromMail ? fromThisMail : toMailText)(body);
    // The engine's other options ignore the last break of each line, which was already removed.
    const { context } = options ?? {};
    return super.parseSlice(body, isFromMail && context ? { context, preserveWhitespace } : settings);
  }
}

/** Enough for a table of 500 rows with ten columns; the editor needs half a millisecond for each. */
const MAX_PASTED_ELEMENTS = 6000;
const MAX_PASTED_DEPTH = 100;
const transformPastedHTML = (html: string): string =>
  protectPastedHtml(limitElements(limitMarks(html), MAX_PASTED_ELEMENTS, MAX_PASTED_DEPTH));

/** Parses pasted HTML for a mail, or without `sanitizeMail` for a signature. */
export const createPasteExtension = (sanitizeMail: MailSanitizer) =>
  Extension.create({
    name: 'pasting',
    addProseMirrorPlugins() {
      const clipboardParser = new PastedParser(this.editor.schema, sanitizeMail);
      return [new Plugin({ props: { transformPastedHTML, clipboardParser } })];
    },
  });
