import type { GalleryEntry } from '../../gallery-entry';
import { opener } from '../../gallery-opener';
import { NameDialog } from './NameDialog';

const show = (text: string, outcome: boolean | string, initialName = '') =>
  opener(text, (isOpen, close) =>
    isOpen ? (
      <NameDialog
        title="添加新标签"
        placeholder="标签名称"
        confirmText="创建"
        initialName={initialName}
        onSubmit={() => Promise.resolve(outcome)}
        onClose={close}
      />
    ) : null,
  );

export default {
  title: '命名对话框',
  states: {
    新建: show('新建', true),
    被拒绝: show('被拒绝', '标签名称已存在', '展会认识'),
  },
} satisfies GalleryEntry;
