export type SignatureAlignment = 'left' | 'center' | 'right';

export interface SignatureTextBlock {
  type: 'text';
  /** Plain text with LF line breaks. */
  text: string;
  /** The inline HTML from which the text was parsed; written instead of `text`. */
  rawHtml?: string;
  align: SignatureAlignment;
}
export interface SignatureImageBlock {
  type: 'image';
  /** A stored reference or an address. */
  src: string;
  alt: string;
  /** The original width; limited only when written. */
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
  /** Preserved HTML. */
  | { type: 'raw'; html: string };
