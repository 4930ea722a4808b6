export type SignatureAlignment = 'left' | 'center' | 'right';

export interface SignatureTextBlock {
  type: 'text';
  /** Plain text with LF line breaks. */
  text: string;
  /** The inline HTML the text was read from; written in place of `text`. */
  rawHtml?: string;
  align: SignatureAlignment;
}
export interface SignatureImageBlock {
  type: 'image';
  /** Stored reference or address. */
  src: string;
  alt: string;
  /** As read; limited only when written. */
  width: number;
  href?: string;
}
export type SignatureSide = SignatureImageBlock | SignatureTextBlock;
export type SignatureRatio = '1:3' | '3:1' | '1:1';
export interface SignatureColumnsBlock {
  type: 'columns';
  ratio: SignatureRatio;
  left: SignatureSide;
  right: SignatureSide;
}

/** One row of a signature. */
export type SignatureBlock =
  | SignatureTextBlock
  | SignatureImageBlock
  | SignatureColumnsBlock
  | { type: 'divider' }
  | { type: 'spacer'; height: number }
  /** HTML kept as it is. */
  | { type: 'raw'; html: string };
