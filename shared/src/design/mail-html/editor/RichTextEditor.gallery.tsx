import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { RichTextEditorProps } from './editor-props';
import { RichTextEditor } from './RichTextEditor';

const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="320" height="160"><rect width="320" height="160" rx="12" fill="#0e9c8b"/><text x="160" y="92" font-size="30" font-family="Arial" fill="#fff" text-anchor="middle">Sample kit</text></svg>')}`;
const LETTER = `<h2>Quotation 2026-041</h2><p>Dear Mr. Smith,</p><p>Thank you for your <strong>inquiry</strong>. Our <a href="https://www.acme.example">catalogue</a> lists every size.</p>
<ul><li>Hinge 35 mm: US$ 0.42</li><li>Delivery: <u>20 days</u></li></ul><blockquote>Is the price valid until June?</blockquote><img src="${PICTURE}" width="200">`;

function Editor({ start = '', ...props }: { start?: string } & Partial<RichTextEditorProps>) {
  const [value, setValue] = useState(start);
  return (
    <div data-stored={value}>
      <RichTextEditor value={value} onChange={setValue} {...props} />
    </div>
  );
}
const pick = () => Promise.resolve(PICTURE);

const gallery: GalleryEntry = {
  title: '富文本编辑器',
  wide: true,
  states: {
    邮件: <Editor start={LETTER} onPickImage={pick} maxHeight={420} />,
    '空，带提示': <Editor placeholder="写下邮件正文" minHeight={120} />,
    有错误: <Editor start="<p>少了收件人的称呼</p>" hasError features={['bold', 'italic', 'link']} />,
    只读: <Editor start={LETTER} readOnly />,
    无边框: <Editor start="<p>Best regards</p>" frameless />,
  },
};
export default gallery;
