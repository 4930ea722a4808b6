import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { NextStepButton } from '../step-button';
import { GeneralSideSheet, type GeneralSideSheetProps } from './GeneralSideSheet';

const show = (text: string, props: Partial<GeneralSideSheetProps> = {}) =>
  function Shown() {
    const [open, setOpen] = useState(false);
    return (
      <>
        <NextStepButton
          text={text}
          borderRadius={8}
          paddingVertical={8}
          textSize={14}
          onPress={() => setOpen(true)}
        />
        <GeneralSideSheet
          visible={open}
          onClose={() => setOpen(false)}
          accessibilityLabel="受众条件"
          {...props}
        >
          <div style={{ display: 'grid', gap: 16, padding: 24 }}>
            <h2 style={{ fontSize: 18 }}>受众条件</h2>
            <p>面板从右侧滑入，按 Esc 或点击左侧关闭。</p>
            <NextStepButton
              text="完成"
              borderRadius={8}
              paddingVertical={10}
              onPress={() => setOpen(false)}
            />
          </div>
        </GeneralSideSheet>
      </>
    );
  };

export default {
  title: '侧边面板',
  states: {
    默认宽度: show('打开'),
    较窄: show('打开 400', { width: 400 }),
    不可关闭: show('打开', { closable: false }),
  },
} satisfies GalleryEntry;
