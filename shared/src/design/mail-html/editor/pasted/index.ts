import { Extension } from '@tiptap/core';
import { DOMParser as EngineParser, type ParseOptions, type Schema, type Slice } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { holdsBlocks, inTurn } from '../dom';
import { fromMail } from '../from-mail';
import { parserOf } from '../nodes/parser';
import { drawTables } from './drawn-tables';
import { emojisAsSigns } from './emoji-signs';
import { fromWord } from './from-word';
import { linesInParagraphs } from './lines-in-paragraphs';
import { dropLocalPictures, pictureAddresses, picturesInLines } from './pictures';
import { digitsAsSigns } from './raised-digits';
import { layoutsAsLines, tablesAsLines } from './table-lines';
import { plainBlocks, plainWords } from './without-looks';

/** What the engine marks its own copies with. */
const OWN = '[data-pm-slice]';
const FROM_SIGNATURE = '[data-sig-layout],[data-sig-raw],[data-sig-spacer]';

const fromPrograms = inTurn(emojisAsSigns, fromWord);
const asMailText = inTurn(
  dropLocalPictures,
  pictureAddresses,
  digitsAsSigns,
  layoutsAsLines,
  linesInParagraphs,
  picturesInLines,
  drawTables,
  plainBlocks,
  fromMail,
  plainWords,
);
const fromThisMail = inTurn(pictureAddresses, fromMail);
/** A text with a row for each line, without tables. */
const asRows = inTurn(dropLocalPictures, digitsAsSigns, tablesAsLines, unwrapPictures);

/** In the engine such a picture has a line of its own: the paragraph that it began would stay above it as an empty one. */
function unwrapPictures(body: HTMLElement): void {
  for (const paragraph of body.querySelectorAll('p'))
    if (paragraph.querySelector('img') && !paragraph.textContent.trim())
      paragraph.replaceWith(...paragraph.childNodes);
}

/**
 * Of other programs' text the engine would write the style sheet into the elements, and drop all that only Word knows. In a
 * template it stays as it was copied.
 */
const asCopied = (html: string): string =>
  html.includes('data-pm-slice=') ? html : `<template>${html}</template>`;

function copiedIn(part: HTMLElement): HTMLElement {
  const template = part.querySelector('template');
  if (!template) return part;
  const body = template.content.ownerDocument.createElement('div');
  // A text with an end of a template in it goes on behind this one.
  template.replaceWith(template.content);
  body.append(...part.childNodes);
  return body;
}

/** The engine unwraps what it copied from the middle of a table: all of it is cleaned, and the same part given back. */
function cleaned(part: HTMLElement, clean: (html: string) => string): HTMLElement {
  let depth = 0;
  let whole = part;
  for (; whole.localName !== 'body' && whole.parentElement; whole = whole.parentElement) depth += 1;
  whole.innerHTML = clean(whole.innerHTML);
  let same = whole;
  for (; depth > 0 && same.firstElementChild instanceof HTMLElement; depth -= 1)
    same = same.firstElementChild;
  return same;
}

function foldBlanks(body: HTMLElement): void {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    text.data = text.data.replace(/[ \t\r\n\f]+/g, ' ');
  }
}

type Clean = ((html: string) => string) | undefined;

class PastedParser extends EngineParser {
  constructor(
    schema: Schema,
    private readonly clean: Clean,
  ) {
    super(schema, (clean ? parserOf(schema) : EngineParser.fromSchema(schema)).rules);
  }
  override parseSlice(content: HTMLElement, options?: ParseOptions): Slice {
    const part = copiedIn(content);
    const isOwn = part.closest(OWN) !== null || part.querySelector(OWN) !== null;
    // The engine drops the blank at either end of a text without blocks: a word that is moved would join its neighbour.
    const isWords = !isOwn && !holdsBlocks(part);
    if (!isOwn) fromPrograms(part);
    if (isWords) foldBlanks(part);
    const settings = { ...options, preserveWhitespace: isOwn || isWords };
    if (!this.clean) {
      asRows(part);
      return super.parseSlice(part, settings);
    }
    const isFromMail = isOwn && !part.querySelector(FROM_SIGNATURE);
    const body = cleaned(part, this.clean);
    (isFromMail ? fromThisMail : asMailText)(body);
    return super.parseSlice(body, settings);
  }
}

/** Reads what is pasted as HTML. Without `clean` the stored form has rows for lines, and no mails. */
export const pasting = (clean: Clean) =>
  Extension.create({
    name: 'pasting',
    addProseMirrorPlugins() {
      const clipboardParser = new PastedParser(this.editor.schema, clean);
      return [new Plugin({ props: { transformPastedHTML: asCopied, clipboardParser } })];
    },
  });
