import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { opener } from '../../gallery-opener';
import { GeneralFormField, GeneralTextInput } from '../field';
import { GeneralModal, type GeneralModalProps } from './GeneralModal';

const show = (text: string, props: Partial<GeneralModalProps>) =>
  opener(text, (visible, close) => (
    <GeneralModal visible={visible} onClose={close} onConfirm={close} type="confirm" {...props} />
  ));

function Form() {
  const [name, setName] = useState('');
  return (
    <GeneralFormField label="分组名称" required>
      <GeneralTextInput value={name} onChangeText={setName} placeholder="请输入分组名称" />
    </GeneralFormField>
  );
}
const LONG = Array.from({ length: 40 }, (_, index) => `第 ${index + 1} 条：请核对收件人与附件。`).join('\n');

export default {
  title: '对话框',
  states: {
    确认: show('删除对话', {
      title: '删除对话',
      description: '删除后无法恢复，确定要删除这段对话吗？',
      confirmText: '删除',
      confirmButtonColor: 'var(--c-red-dark)',
    }),
    表单: show('新建分组', { type: 'form', title: '新建分组', formContent: <Form /> }),
    单按钮居中: show('知道了', {
      title: '发送成功',
      titleCenter: true,
      description: '邮件已进入发送队列，可在“发件记录”查看进度。',
      singleButton: true,
      confirmText: '知道了',
    }),
    内容很长: show('长内容', { title: '使用须知', description: LONG }),
    不可关闭: show('不可关闭', { title: '正在安装更新', closable: false, description: '请勿关闭窗口。' }),
    底部面板: show('底部面板', { title: '选择操作', fromBottom: true, description: '向下拖动可关闭。' }),
    玻璃质感: show('玻璃质感', { title: '提示', glass: true, description: '背景透出页面。' }),
  },
} satisfies GalleryEntry;
