import type { ChainedCommands, Editor } from '@tiptap/core';
import {
  Bold,
  Heading1,
  Heading2,
  Heading3,
  ImagePlus,
  Italic,
  Link,
  List,
  ListOrdered,
  Redo2,
  RemoveFormatting,
  Strikethrough,
  Quote,
  Underline,
  Undo2,
} from 'lucide-react';
import { clearFormat, removeSizes } from './change-formatting';
import type { RichTextFeature, RichTextInsertAction } from './editor-props';
import { insertBlock } from './insert-block';
import { splitSelectedLines } from './split-selected-lines';

export interface ToolbarButton {
  key: string;
  label: string;
  icon: RichTextInsertAction['icon'];
  /** The feature that enables the button; extra actions are always shown. */
  feature?: RichTextFeature;
  isEnabled?: (editor: Editor) => boolean;
  isActive?: (editor: Editor) => boolean;
  run: ((chain: ChainedCommands) => ChainedCommands) | 'link' | 'image';
  /** Shows a separator before the button. */
  startsGroup?: boolean;
}

const heading = (level: 1 | 2 | 3, label: string, icon: ToolbarButton['icon']): ToolbarButton => ({
  key: `h${level}`,
  label,
  icon,
  feature: 'heading',
  isActive: (editor) => editor.isActive('heading', { level }),
  run: (chain) => removeSizes(splitSelectedLines(chain)).toggleHeading({ level }),
  startsGroup: level === 1,
});

const BEFORE_EXTRAS: readonly ToolbarButton[] = [
  {
    key: 'bold',
    label: '加粗',
    icon: Bold,
    feature: 'bold',
    isEnabled: (editor) => editor.can().toggleBold(),
    isActive: (editor) => editor.isActive('bold'),
    run: (chain) => chain.toggleBold(),
  },
  {
    key: 'italic',
    label: '斜体',
    icon: Italic,
    feature: 'italic',
    isEnabled: (editor) => editor.can().toggleItalic(),
    isActive: (editor) => editor.isActive('italic'),
    run: (chain) => chain.toggleItalic(),
  },
  {
    key: 'underline',
    label: '下划线',
    icon: Underline,
    feature: 'underline',
    isEnabled: (editor) => editor.can().toggleUnderline(),
    isActive: (editor) => editor.isActive('underline'),
    run: (chain) => chain.toggleUnderline(),
  },
  {
    key: 'strike',
    label: '删除线',
    icon: Strikethrough,
    feature: 'strike',
    isEnabled: (editor) => editor.can().toggleStrike(),
    isActive: (editor) => editor.isActive('strike'),
    run: (chain) => chain.toggleStrike(),
  },
  heading(1, '一级标题', Heading1),
  heading(2, '二级标题', Heading2),
  heading(3, '三级标题', Heading3),
  {
    key: 'bulletList',
    label: '无序列表',
    icon: List,
    feature: 'bulletList',
    isActive: (editor) => editor.isActive('bulletList'),
    run: (chain) => splitSelectedLines(chain).toggleBulletList(),
    startsGroup: true,
  },
  {
    key: 'orderedList',
    label: '有序列表',
    icon: ListOrdered,
    feature: 'orderedList',
    isActive: (editor) => editor.isActive('orderedList'),
    run: (chain) => splitSelectedLines(chain).toggleOrderedList(),
  },
  {
    key: 'blockquote',
    label: '引用',
    icon: Quote,
    feature: 'blockquote',
    isActive: (editor) => editor.isActive('blockquote'),
    run: (chain) => chain.toggleBlockquote(),
  },
  {
    key: 'link',
    label: '链接',
    icon: Link,
    feature: 'link',
    isActive: (editor) => editor.isActive('link'),
    run: 'link',
    startsGroup: true,
  },
  { key: 'image', label: '插入图片', icon: ImagePlus, feature: 'image', run: 'image' },
];

const AFTER_EXTRAS: readonly ToolbarButton[] = [
  {
    key: 'clearFormat',
    label: '清除格式',
    icon: RemoveFormatting,
    feature: 'clearFormat',
    run: clearFormat,
    startsGroup: true,
  },
  {
    key: 'undo',
    label: '撤销',
    icon: Undo2,
    feature: 'undo',
    isEnabled: (editor) => editor.can().undo(),
    run: (chain) => chain.undo(),
  },
  {
    key: 'redo',
    label: '重做',
    icon: Redo2,
    feature: 'redo',
    isEnabled: (editor) => editor.can().redo(),
    run: (chain) => chain.redo(),
  },
];

export function toolbarButtons(
  features: readonly RichTextFeature[],
  canPickImage: boolean,
  extraActions: readonly RichTextInsertAction[] = [],
): ToolbarButton[] {
  const extras = extraActions.map(({ key, label, icon, node }): ToolbarButton => ({
    key: `extra-${key}`,
    label,
    icon,
    run: (chain) => insertBlock(chain, node()),
  }));
  return [...BEFORE_EXTRAS, ...extras, ...AFTER_EXTRAS].filter(
    ({ key, feature }) => !feature || (features.includes(feature) && (key !== 'image' || canPickImage)),
  );
}
