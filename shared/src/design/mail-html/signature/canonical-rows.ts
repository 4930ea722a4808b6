/*
 * Builds the table rows of a stored signature, one outer `<tr>` per block, and the tags of the
 * root table around them. blockRawHtml picks the template for a parsed block, while docToCanonical
 * calls the row functions directly, so both routes share the same markup. The row templates insert
 * inner HTML as it is given, so text must be escaped before it reaches them; textBlockInner does
 * this for plain text. Image widths and spacer heights pass through the clamps of the limits
 * module on their way in.
 */
import { escapeHtml } from '../sanitize/escape-html';
import { clampImageWidth, clampSpacerHeight } from './limits';
import type { SignatureBlock, SignatureSide, SignatureTextBlock } from './signature-block';

/**
 * The stored markup of signatures. Existing signatures and the parser depend on every character: never reformat these
 * templates.
 */
export const SIGNATURE_ROOT_STYLE =
  'border-collapse:collapse;font-family:Arial,Helvetica,sans-serif;color:#333333;font-size:14px;line-height:1.5;';
export const ROOT_OPENING = `<table role="presentation" cellpadding="0" cellspacing="0" border="0" data-sig-root="1" style="${SIGNATURE_ROOT_STYLE}">`;
export const ROOT_CLOSING = '</table>';
export const LINK_STYLE = 'color:#1a73e8;text-decoration:none;';
export const ROW_DIVIDER =
  '<tr><td data-sig="divider" style="padding:8px 0;"><div style="border-top:1px solid #E0E0E0;font-size:0;line-height:0;">&nbsp;</div></td></tr>';

/**
 * Ratios without an entry here, such as '1:1', get two columns of 50% in columnsRow.
 */
const COLUMN_WIDTHS: Readonly<Record<string, readonly [string, string]>> = {
  '1:3': ['25%', '75%'],
  '3:1': ['75%', '25%'],
};

/**
 * The non-breaking space is replaced after escaping; in the other order the "&" of `&nbsp;` would
 * itself become `&amp;`.
 */
export const escapeAttr = (value: string): string => escapeHtml(value).replaceAll('\u00A0', '&nbsp;');

export function textRow(inner: string, align: unknown): string {
  // Anything but 'center' and 'right', also a missing value, counts as left. For left, no
  // text-align is added to the style.
  const side = align === 'center' || align === 'right' ? align : 'left';
  const style = `padding:0 0 4px 0;${side === 'left' ? '' : `text-align:${side};`}`;
  return `<tr><td data-sig="text" align="${side}" valign="top" style="${style}">${inner}</td></tr>`;
}

interface WrittenImage {
  src: string;
  alt: string;
  width: unknown;
  href?: string | undefined;
}

export function imageMarkup({ src, alt, width, href }: WrittenImage): string {
  // The clamped width goes into both the attribute and the style, so the two cannot differ: 1000
  // gives 600, and 0 gives the default of 120.
  const px = clampImageWidth(width);
  const image = `<img data-sig="image" src="${escapeAttr(src)}" alt="${escapeAttr(alt)}" width="${px}" style="display:block;width:${px}px;height:auto;border:0;outline:none;text-decoration:none;" />`;
  return href ? `<a href="${escapeAttr(href)}" style="text-decoration:none;">${image}</a>` : image;
}

export const imageRow = (image: WrittenImage): string =>
  `<tr><td data-sig="image" align="left" valign="top" style="padding:0;">${imageMarkup(image)}</td></tr>`;

export const spacerRow = (height: unknown): string =>
  `<tr><td data-sig="spacer" valign="top" style="height:${clampSpacerHeight(height)}px;font-size:0;line-height:0;">&nbsp;</td></tr>`;

export function columnsRow(ratio: string, left: string, right: string): string {
  const [leftWidth, rightWidth] = COLUMN_WIDTHS[ratio] ?? ['50%', '50%'];
  return `<tr><td data-sig="columns" valign="top" style="padding:0;"><table role="presentation" cellpadding="0" cellspacing="0" border="0" style="border-collapse:collapse;"><tr><td width="${leftWidth}" valign="top" style="padding:0 12px 0 0;">${left}</td><td width="${rightWidth}" valign="top">${right}</td></tr></table></td></tr>`;
}

const rawRow = (html: string): string =>
  `<tr><td data-sig="text" valign="top" style="padding:0;">${html}</td></tr>`;

/**
 * A rawHtml of '' still wins over the text, because `??` skips only null and undefined. In plain
 * text, "\r\n" counts as one break, so 'a\r\n<b' becomes `a<br />&lt;b`.
 */
export const textBlockInner = ({ rawHtml, text }: SignatureTextBlock): string =>
  rawHtml ??
  text
    .split(/\r\n?|\n/)
    .map(escapeHtml)
    .join('<br />');

const sideMarkup = (side: SignatureSide): string =>
  side.type === 'image' ? imageMarkup(side) : textBlockInner(side);

/** Converts a block to its stored row. */
export function blockRawHtml(block: SignatureBlock): string {
  switch (block.type) {
    case 'text':
      return textRow(textBlockInner(block), block.align);
    case 'image':
      return imageRow(block);
    case 'divider':
      return ROW_DIVIDER;
    case 'spacer':
      return spacerRow(block.height);
    case 'columns':
      return columnsRow(block.ratio, sideMarkup(block.left), sideMarkup(block.right));
    case 'raw':
      return rawRow(block.html);
    default:
      return '';
  }
}
