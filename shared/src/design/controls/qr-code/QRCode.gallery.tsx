/*
 * Shows a code at the default size, a larger one for a long link, and a text too long to encode,
 * which leaves an empty box.
 */
import type { GalleryEntry } from '../../gallery-entry';
import { QRCode } from './QRCode';

export default {
  title: '二维码',
  states: {
    默认: <QRCode value="https://lance.example/pay/20261223" />,
    '160': <QRCode value={`https://lance.example/order?sign=${'a1'.repeat(120)}`} size={160} />,
    放不下的内容: <QRCode value={'长'.repeat(3000)} />,
  },
} satisfies GalleryEntry;
