import type { GalleryEntry } from '@/design/gallery-entry';
import { QuestionBox } from './QuestionBox';

const ignore = () => {};
const question = {
  scene: 'gallery',
  source: 'gallery',
  question: '企业档案生成的这套配置，贴合你的产品和客户吗？',
  options: [
    { key: 'fit', label: '很贴合', rating: 5 },
    { key: 'usable', label: '基本可用', rating: 3 },
    { key: 'rework', label: '需要大改', rating: 1 },
  ],
  followUpKeys: ['rework'],
  followUpTags: ['产品卖点不准', '客户画像不符', '其他'].map((label) => ({ label, value: label })),
  onWriting: ignore,
  onAnswered: ignore,
  onDismissed: ignore,
};

export default {
  title: '一问反馈',
  wide: true,
  states: {
    横条: <QuestionBox {...question} isCard={false} />,
    卡片: <QuestionBox {...question} isCard />,
  },
} satisfies GalleryEntry;
