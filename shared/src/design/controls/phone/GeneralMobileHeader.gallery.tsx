import { Ellipsis, Share2 } from 'lucide-react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralMobileHeader } from './GeneralMobileHeader';

export default {
  title: '窄屏页头',
  states: {
    标题居中: (
      <GeneralMobileHeader
        title="会员中心"
        rightActions={
          <>
            <Share2 size={20} aria-hidden />
            <Ellipsis size={20} aria-hidden />
          </>
        }
      />
    ),
    长标题: <GeneralMobileHeader title="宁波海川进出口有限公司的年度采购分析报告" />,
  },
} satisfies GalleryEntry;
