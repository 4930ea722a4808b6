import type { RichTextEditorProps } from '../editor/editor-props';
import RichTextEditorSurface from '../editor/RichTextEditorSurface';
import { SIGNATURE_EDITOR_PROPS } from './signature-editor-props';

export default function SignatureEditorSurface(props: RichTextEditorProps) {
  return <RichTextEditorSurface {...SIGNATURE_EDITOR_PROPS} {...props} />;
}
