import { Columns2 } from 'lucide-react';
import type { RichTextEditorProps } from '../editor/editor-props';
import { canonicalToDoc } from './canonical-to-doc';
import { docToCanonical } from './doc-to-canonical';
import {
  DEFAULT_SIGNATURE_IMAGE_WIDTH,
  MAX_SIGNATURE_IMAGE_WIDTH,
  MAX_SIGNATURE_IMAGES,
  MIN_SIGNATURE_IMAGE_WIDTH,
} from './limits';
import { SIGNATURE_NODES } from './signature-nodes';

/** The formatting that stored signatures support. */
export const SIGNATURE_FEATURES = [
  'bold',
  'italic',
  'underline',
  'link',
  'image',
  'clearFormat',
  'undo',
  'redo',
] as const;
export const SIGNATURE_IMAGE_WIDTH_OPTIONS = [72, 120, 160, 200, 240] as const;

/** Configures the rich text editor for signatures. Imports the engine, so screens should use `SignatureEditor`. */
export const SIGNATURE_EDITOR_PROPS = {
  features: SIGNATURE_FEATURES,
  contentConverter: { toDoc: canonicalToDoc, fromDoc: docToCanonical },
  extraExtensions: SIGNATURE_NODES,
  extraInsertActions: [
    {
      key: 'signature-layout',
      label: '插入「logo 左 + 文字右」',
      icon: Columns2,
      node: () => ({
        type: 'signatureLayout',
        attrs: { imageSrc: '', imageAlt: '', imageHref: '', imageWidth: DEFAULT_SIGNATURE_IMAGE_WIDTH },
        content: [{ type: 'paragraph' }],
      }),
    },
  ],
  imageOptions: {
    widthOptions: SIGNATURE_IMAGE_WIDTH_OPTIONS,
    minWidth: MIN_SIGNATURE_IMAGE_WIDTH,
    maxWidth: MAX_SIGNATURE_IMAGE_WIDTH,
    maxCount: MAX_SIGNATURE_IMAGES,
    defaultWidth: DEFAULT_SIGNATURE_IMAGE_WIDTH,
  },
  placeholder: 'Best regards,\n[姓名] | [职位]\n[公司名称]',
  editorLabel: '邮件签名',
} satisfies Partial<RichTextEditorProps>;
