import type { GalleryEntry } from '../../gallery-entry';
import { Card } from './Card';
import { DiscountLabel } from './DiscountLabel';
import { LinearGradient } from './LinearGradient';

const stage = { position: 'relative', height: 90 } as const;

export default {
  title: '卡片、角标与渐变',
  states: {
    卡片: (
      <Card>
        <strong>隐私政策</strong>
        <span>我们如何保护您的数据。</span>
      </Card>
    ),
    促销角标: (
      <div style={stage}>
        <DiscountLabel left={20} top={16} />
        <DiscountLabel left={150} top={16} text="双11 五折" fontSize={12} tailSide="right" transform="4" />
      </div>
    ),
    渐变: (
      <LinearGradient
        colors={['#40D2BF', '#78ADEE', '#FC83BC']}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={{ height: 90, borderRadius: 12 }}
      />
    ),
  },
} satisfies GalleryEntry;
