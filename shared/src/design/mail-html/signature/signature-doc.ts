/** The parts of the editor's JSON document that signatures use. */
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
