import type { GalleryEntry } from '@/design/gallery-entry';
import { HOSTILE_MAIL } from './hostile-mail';
import { WebRichTextViewer } from './WebRichTextViewer';

const LETTER = `<p>Dear Ms. Wang,</p><p>Thank you for the <b>sample kit</b>. Two points before we order:</p>
<ol><li>Can you hold the price for <u>5,000 pcs</u>?</li><li>Please see our <a href="https://www.buyer.example/spec">packing rules</a>.</li></ol>
<blockquote>We can ship within 20 days after your confirmation.</blockquote><p style="color:#7a3cc8">Kind regards,<br>John</p>`;

const NEWSLETTER = `<table width="760" cellpadding="12" style="background:#0e3b43;color:#fff;font-family:Georgia"><tr><td style="font-size:24px">Spring Hardware Fair</td><td align="right">Hall 7 · C21</td></tr></table>
<table width="760" cellpadding="12" border="1" style="border-collapse:collapse;border-color:#ddd"><tr><th align="left">Item</th><th>MOQ</th><th>FOB Ningbo</th></tr><tr><td>Hinge 35 mm</td><td align="center">2,000</td><td align="right">US$ 0.42</td></tr></table>`;

const gallery: GalleryEntry = {
  title: '邮件正文',
  wide: true,
  states: {
    信件: <WebRichTextViewer value={LETTER} />,
    '比窗口宽的邮件，最高 160': (
      <div style={{ maxWidth: 520 }}>
        <WebRichTextViewer value={NEWSLETTER} maxHeight={160} />
      </div>
    ),
    '恶意邮件：不执行，也盖不住界面': (
      <WebRichTextViewer value={HOSTILE_MAIL} sanitize={false} maxHeight={320} />
    ),
    纯文本: (
      <WebRichTextViewer
        value={'John <john@acme.com> wrote:\n\n> Is 1 < 2 weeks possible?\n\nBest,\nJohn'}
        fontSize={13}
      />
    ),
    没有正文: <WebRichTextViewer value="  " />,
  },
};
export default gallery;
