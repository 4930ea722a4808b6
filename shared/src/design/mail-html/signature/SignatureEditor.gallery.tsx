import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { RichTextEditorProps } from '../editor/editor-props';
import { docToCanonical } from './doc-to-canonical';
import { SignatureEditor } from './SignatureEditor';

const LOGO = 'sigimg:public-resource/gallery/agent/logo.png';
const LOGO_PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="240" height="120"><rect width="240" height="120" rx="16" fill="#2d3644"/><circle cx="64" cy="60" r="26" fill="#40d2bf"/><text x="104" y="72" font-size="34" font-family="Arial" fill="#fff">Ningbo</text></svg>')}`;
const text = (value: string, type?: string) => ({
  type: 'paragraph',
  content: [{ type: 'text', text: value, ...(type ? { marks: [{ type }] } : {}) }],
});
const STORED = docToCanonical({
  type: 'doc',
  content: [
    text('Best regards,'),
    { type: 'signatureSpacer', attrs: { height: 12 } },
    {
      type: 'signatureLayout',
      attrs: { imageSrc: LOGO, imageWidth: 120 },
      content: [text('Wang Wei | Sales Manager', 'bold'), text('Ningbo Hardware Co., Ltd.')],
    },
    { type: 'signatureDivider' },
  ],
}).html;
const COLOURED =
  '<p>Li Na</p><p style="color:#c0392b;font-size:18px">Spring sale: 10% off all hinges until the end of May</p>';

function Editor({ start = '', ...props }: { start?: string } & Partial<RichTextEditorProps>) {
  const [value, setValue] = useState(start);
  return (
    <div data-stored={value}>
      <SignatureEditor
        value={value}
        onChange={setValue}
        onPickImage={() => Promise.resolve(LOGO)}
        resolveImageSrc={(src) => (src === LOGO ? LOGO_PICTURE : src)}
        {...props}
      />
    </div>
  );
}

const gallery: GalleryEntry = {
  title: '邮件签名',
  wide: true,
  states: {
    已保存的签名: <Editor start={STORED} />,
    '空，带提示': <Editor />,
    保留原样的内容: <Editor start={COLOURED} />,
    只读: <Editor start={STORED} readOnly />,
  },
};
export default gallery;
