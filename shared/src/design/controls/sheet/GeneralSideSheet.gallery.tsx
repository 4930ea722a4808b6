import type { GalleryEntry } from '../../gallery-entry';
import { opener } from '../../gallery-opener';
import { NextStepButton } from '../step-button';
import { GeneralSideSheet, type GeneralSideSheetProps } from './GeneralSideSheet';

const show = (text: string, props: Partial<GeneralSideSheetProps> = {}) =>
  opener(text, (visible, close) => (
    <GeneralSideSheet visible={visible} onClose={close} accessibilityLabel="受众条件" {...props}>
      <div style={{ display: 'grid', gap: 16, padding: 24 }}>
        <h2 style={{ fontSize: 18 }}>受众条件</h2>
        <p>面板从右侧滑入，按 Esc 或点击左侧关闭。</p>
        <NextStepButton text="完成" borderRadius={8} paddingVertical={10} onPress={close} />
      </div>
    </GeneralSideSheet>
  ));

export default {
  title: '侧边面板',
  states: {
    默认宽度: show('打开'),
    较窄: show('打开 400', { width: 400 }),
    不可关闭: show('打开', { closable: false }),
  },
} satisfies GalleryEntry;
