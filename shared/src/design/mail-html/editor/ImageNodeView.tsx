import { NodeViewWrapper, type NodeViewProps } from '@tiptap/react';
import { classes } from '@/design/controls/style';
import { useRichTextEditor } from './editor-context';
import { NodeBar, NodeButton, RemoveButton } from './NodeBar';

const MARGINS: Readonly<Record<string, string>> = { center: '0 auto', right: '0 0 0 auto' };

/** A block image in the editor, with its buttons below. */
export function ImageNodeView(view: NodeViewProps) {
  const { node, selected, updateAttributes, getPos } = view;
  const { readOnly, changeImage, onEditHref, resolveImageSrc, imageOptions } = useRichTextEditor();
  const { src, alt, href, width, side } = node.attrs as Record<'src' | 'alt' | 'href' | 'side', string> & {
    width: number;
  };
  const address = resolveImageSrc(src);

  const editHref = async () => {
    const edited = await onEditHref?.(href);
    if (typeof edited === 'string') updateAttributes({ href: edited });
  };
  const resize = (to: number) =>
    updateAttributes({ width: Math.min(imageOptions.maxWidth, Math.max(imageOptions.minWidth, to)) });

  return (
    <NodeViewWrapper
      className={classes('rt-node', selected && 'rt-node-selected')}
      data-rich-text-image="1"
      data-drag-handle=""
    >
      {address ? (
        <img
          src={address}
          alt={alt}
          style={{ ...(width > 0 && { width }), ...(side && { margin: MARGINS[side] }) }}
          draggable={false}
        />
      ) : (
        <span className="rt-node-placeholder">{src ? '图片无法预览' : '未选择图片'}</span>
      )}
      {readOnly ? null : (
        <NodeBar>
          {changeImage ? <NodeButton onPress={() => changeImage(getPos(), 'src')}>换图</NodeButton> : null}
          {imageOptions.widthOptions.map((option) => (
            <NodeButton key={option} active={width === option} onPress={() => resize(option)}>
              {`${width === option ? '·' : ''}${option}px`}
            </NodeButton>
          ))}
          <NodeButton onPress={editHref}>{href ? '改链接' : '加链接'}</NodeButton>
          <RemoveButton view={view}>删除</RemoveButton>
        </NodeBar>
      )}
    </NodeViewWrapper>
  );
}
