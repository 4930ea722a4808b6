import { avatarPicture } from '../storage/pictures';
import { docx, DOCX_TYPE } from './docx';
import { pdf } from './pdf';
import type { FileRecord } from './records';

interface ExtraFile {
  source: FileRecord['source'];
  name: string;
  mime: string;
  content: Uint8Array;
}

const encode = (words: string) => new TextEncoder().encode(words);
const CITIES = ['汉堡', '里昂', '米兰', '华沙', '马德里', '鹿特丹', '布拉格', '维也纳', '里斯本', '都柏林'];
const LONG = `${'法兰克福春季灯具展会后跟进客户名单与样品寄送安排以及报价条款确认记录'.repeat(3)}第三版定稿`;

let cached: ExtraFile[] | undefined;

/** Further files in the library of `complete`: many, and some unusual ones. */
export function extraFiles(): ExtraFile[] {
  if (cached) return cached;
  const photos = [0, 60, 120].map((shade) => avatarPicture([60 + shade, 140, 200 - shade], 120));
  const [quotation, inquiry] = [
    docx('# 报价单\n\n含税，离岸价。'),
    pdf('# Inquiry\n\nLED downlights, 3000 pcs.'),
  ];
  const numbered = (count: number, make: (number: string, at: number) => ExtraFile): ExtraFile[] =>
    Array.from({ length: count }, (_, index) => make(String(index + 1).padStart(2, '0'), index));
  cached = [
    ...numbered(26, (number, index) => ({
      source: 'attachment',
      name: `展位照片 ${number}.png`,
      mime: 'image/png',
      content: photos[index % photos.length]!,
    })),
    ...numbered(20, (number, index) => ({
      source: 'attachment',
      name: `询盘 ${number} ${CITIES[index % CITIES.length]}.pdf`,
      mime: 'application/pdf',
      content: inquiry,
    })),
    ...numbered(14, (number, index) => ({
      source: 'attachment',
      name: `报价单 ${number} ${CITIES[index % CITIES.length]}.docx`,
      mime: DOCX_TYPE,
      content: quotation,
    })),
    ...numbered(10, (number, index) => ({
      source: 'report',
      name: `${CITIES[index]}市场周报 ${number}.md`,
      mime: 'text/markdown',
      content: encode(
        `# ${CITIES[index]}市场周报\n\n## 需求\n\n户外照明的询盘多了两成。\n\n## 建议\n\n先寄样品。`,
      ),
    })),
    { source: 'attachment', name: `${LONG}.txt`, mime: 'text/plain', content: encode('名单见附件。') },
    { source: 'attachment', name: '空白备注.txt', mime: 'text/plain', content: new Uint8Array() },
    { source: 'other', name: '样品图纸.zip', mime: 'application/zip', content: encode('PK') },
    { source: 'other', name: '工厂视频.mp4', mime: 'video/mp4', content: encode('ftyp') },
  ];
  return cached;
}
