import type { GalleryEntry } from '../../gallery-entry';
import { GeneralExpandableText } from './GeneralExpandableText';
import { GeneralText } from './GeneralText';

const LONG =
  '今日共联系 38 家进口商，其中 12 家打开邮件、4 家回复。德国与荷兰的回复率最高，建议优先跟进汉堡的两家园艺连锁，并为他们准备 FSC 证书与小批量报价。其余客户将在两天后自动跟进。';

export default {
  title: '文字',
  states: {
    两种字号: (
      <div style={{ display: 'grid' }}>
        <GeneralText content="十六号正文" size="16" />
        <GeneralText content="十四号次要文字" size="14" color="text_2" />
        <GeneralText content="品牌色" size="14" color="brand_1" />
      </div>
    ),
    可展开: <GeneralExpandableText>{LONG}</GeneralExpandableText>,
    放得下: <GeneralExpandableText>今日共联系 38 家进口商。</GeneralExpandableText>,
  },
} satisfies GalleryEntry;
