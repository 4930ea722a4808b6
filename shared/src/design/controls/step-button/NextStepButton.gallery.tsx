import type { GalleryEntry } from '../../gallery-entry';
import { NextStepButton } from './NextStepButton';

export default {
  title: '下一步按钮',
  states: {
    普通: <NextStepButton />,
    禁用: <NextStepButton disabled />,
    发送中: <NextStepButton loading />,
    描边: (
      <NextStepButton
        text="取消"
        backgroundColor="var(--c-bg-1)"
        borderColor="var(--c-border-1)"
        textColor="var(--c-text-1)"
        borderRadius={8}
        paddingVertical={12}
      />
    ),
    两个并排: (
      <div style={{ display: 'flex', gap: 8 }}>
        <NextStepButton text="返回" flex borderRadius={8} paddingVertical={10} textSize={14} />
        <NextStepButton text="提交" flex borderRadius={8} paddingVertical={10} textSize={14} />
      </div>
    ),
  },
} satisfies GalleryEntry;
