import { avatarPicture } from '../storage/pictures';
import { docx, DOCX_TYPE } from './docx';
import { pdf } from './pdf';
import type { FileRecord } from './records';

interface ExtraFile {
  source: FileRecord['source'];
  name: string;
  mime: string;
  content: Uint8Array | string;
}

const CITIES = ['汉堡', '里昂', '米兰', '华沙', '马德里', '鹿特丹', '布拉格', '维也纳', '里斯本', '都柏林'];
const LONG = `${'法兰克福春季灯具展会后跟进客户名单与样品寄送安排以及报价条款确认记录'.repeat(3)}第三版定稿`;

/** Files that differ in their number and city. */
const series = (count: number, make: (number: string, city: string, index: number) => ExtraFile) =>
  Array.from({ length: count }, (_, index) =>
    make(String(index + 1).padStart(2, '0'), CITIES[index % CITIES.length]!, index),
  );

let cached: ExtraFile[] | undefined;
/** Further files in the library of `complete`: many, and some unusual ones. */
export function extraFiles(): ExtraFile[] {
  if (cached) return cached;
  const photos = [0, 60, 120].map((shade) => avatarPicture([60 + shade, 140, 200 - shade], 120));
  const quotation = {
    source: 'attachment',
    mime: DOCX_TYPE,
    content: docx('# 报价单\n\n含税，离岸价。'),
  } as const;
  const inquiry = {
    source: 'attachment',
    mime: 'application/pdf',
    content: pdf('# Inquiry\n\nLED downlights, 3000 pcs.'),
  } as const;
  const photo = { source: 'attachment', mime: 'image/png' } as const;
  const report = { source: 'report', mime: 'text/markdown' } as const;
  const sections = '## 需求\n\n户外照明的询盘多了两成。\n\n## 建议\n\n先寄样品。';
  cached = [
    ...series(26, (number, _, index) => ({
      ...photo,
      name: `展位照片 ${number}.png`,
      content: photos[index % photos.length]!,
    })),
    ...series(20, (number, city) => ({ ...inquiry, name: `询盘 ${number} ${city}.pdf` })),
    ...series(14, (number, city) => ({ ...quotation, name: `报价单 ${number} ${city}.docx` })),
    ...series(10, (number, city) => ({
      ...report,
      name: `${city}市场周报 ${number}.md`,
      content: `# ${city}市场周报\n\n${sections}`,
    })),
    { source: 'attachment', name: `${LONG}.txt`, mime: 'text/plain', content: '名单见附件。' },
    { source: 'attachment', name: '空白备注.txt', mime: 'text/plain', content: '' },
    { source: 'other', name: '样品图纸.zip', mime: 'application/zip', content: 'PK' },
    { source: 'other', name: '工厂视频.mp4', mime: 'video/mp4', content: 'ftyp' },
  ];
  return cached;
}
