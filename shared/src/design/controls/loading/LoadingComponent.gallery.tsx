import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { NextStepButton } from '../step-button';
import { LoadingComponent } from './LoadingComponent';
import { Spinner } from './Spinner';

export default {
  title: '加载中',
  states: {
    区域内: (
      <div style={{ height: 180 }}>
        <LoadingComponent isModal={false} />
      </div>
    ),
    区域内带卡片: (
      <div style={{ height: 180 }}>
        <LoadingComponent
          isModal={false}
          showCard
          displayText="正在导入客户..."
          backgroundColor="var(--c-bg-3)"
        />
      </div>
    ),
    转圈: (
      <div style={{ display: 'flex', gap: 16, alignItems: 'center' }}>
        <Spinner size={14} />
        <Spinner size={20} />
        <Spinner size={36} />
      </div>
    ),
    整个窗口: function Whole() {
      const [shown, setShown] = useState(false);
      const start = () => {
        setShown(true);
        setTimeout(() => setShown(false), 2500);
      };
      return (
        <>
          <NextStepButton
            text="遮住 2.5 秒"
            borderRadius={8}
            paddingVertical={8}
            textSize={14}
            onPress={start}
          />
          <LoadingComponent visible={shown} />
        </>
      );
    },
  },
} satisfies GalleryEntry;
