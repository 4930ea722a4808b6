/** The editor's document as plain data, as far as signatures use it. */
export interface SignatureMark {
  type: string;
  attrs?: Record<string, unknown>;
}
export interface SignatureDocNode {
  type?: string;
  attrs?: Record<string, unknown>;
  content?: SignatureDocNode[];
  text?: string;
  marks?: SignatureMark[];
}
