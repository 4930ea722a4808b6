/*
 * Draws the signature nodes inside the editor: the logo layout, preserved rows, dividers and
 * spacers. The views take their content from the node and their surroundings, such as read-only
 * mode and image handling, from the editor context. They decide only what is seen while editing;
 * the stored markup comes from docToCanonical, so a change of appearance here does not reach the
 * mail.
 */
import { NodeViewContent, NodeViewWrapper, type NodeViewProps } from '@tiptap/react';
import { classes } from '@/design/controls/style';
import { useRichTextEditor } from '../editor/editor-context';
import { NodeBar, NodeButton, RemoveButton } from '../editor/NodeBar';
import { rowPreview } from './row-preview';
import { clampSpacerHeight, DEFAULT_SIGNATURE_IMAGE_WIDTH } from './limits';

/** A logo with editable text on its right. */
export function LayoutNodeView(view: NodeViewProps) {
  // The logo cell is closed to typing, while NodeViewContent in the other cell holds the
  // paragraphs that the editor manages. Removing the logo clears just its address, so the
  // alternative text, width and link stay on the node, and the block can take a new logo.
  const { node, selected, updateAttributes, getPos } = view;
  const { readOnly, changeImage, resolveImageSrc } = useRichTextEditor();
  const { imageSrc, imageAlt, imageWidth } = node.attrs as Record<'imageSrc' | 'imageAlt', string> & {
    imageWidth: number;
  };
  // The resolved address serves for display only; the node keeps the stored one. Without a usable
  // address the placeholder is shown, although the buttons still go by imageSrc.
  const address = resolveImageSrc(imageSrc);
  return (
    <NodeViewWrapper className={classes('rt-node', selected && 'rt-node-selected')} data-rich-text-layout="1">
      <table className="rt-layout" role="presentation">
        <tbody>
          <tr>
            <td contentEditable={false}>
              {address ? (
                <img
                  src={address}
                  alt={imageAlt}
                  style={{ width: imageWidth || DEFAULT_SIGNATURE_IMAGE_WIDTH }}
                />
              ) : (
                <span className="rt-node-placeholder">未放 logo</span>
              )}
              {readOnly ? null : (
                <NodeBar>
                  <NodeButton onPress={() => changeImage?.(getPos(), 'imageSrc')}>
                    {imageSrc ? '换 logo' : '上传 logo'}
                  </NodeButton>
                  {imageSrc ? (
                    <NodeButton danger onPress={() => updateAttributes({ imageSrc: '' })}>
                      移除
                    </NodeButton>
                  ) : null}
                  <RemoveButton view={view}>删除整块</RemoveButton>
                </NodeBar>
              )}
            </td>
            <td>
              <NodeViewContent />
            </td>
          </tr>
        </tbody>
      </table>
    </NodeViewWrapper>
  );
}

/** A preserved row, which cannot be edited. */
export function RawNodeView(view: NodeViewProps) {
  // Read-only mode hides the button for deletion, but the notice and the preview remain.
  const { readOnly } = useRichTextEditor();
  // Shows a preview made from the stored row; the row in the node's attributes stays untouched and
  // is what gets written.
  const preview = rowPreview(view.node.attrs['row'] as string);
  return (
    <NodeViewWrapper
      className={classes('rt-node rt-node-raw', view.selected && 'rt-node-selected')}
      data-rich-text-raw="1"
      contentEditable={false}
    >
      <div className="rt-raw-notice">
        这段内容用了 WYSIWYG 不支持的格式（如颜色 / 字号 / 自定义排版），会原样保留、不影响发送。
      </div>
      {readOnly ? null : (
        <NodeBar>
          <RemoveButton view={view}>删除这段</RemoveButton>
        </NodeBar>
      )}
      <div className="rt-raw-preview">{preview}</div>
    </NodeViewWrapper>
  );
}

/**
 * Has no attributes to show and no bar of its own; selection is marked by a class, as in the other
 * views.
 */
export function DividerNodeView({ selected }: NodeViewProps) {
  return (
    <NodeViewWrapper
      className={classes('rt-node rt-node-divider', selected && 'rt-node-selected')}
      data-rich-text-divider="1"
    >
      <hr />
    </NodeViewWrapper>
  );
}

/**
 * Clamps the height with the same function as spacerRow, so the gap on screen matches the stored
 * one: a height of 100 is shown and written as 48 pixels, a missing one as 12.
 */
export function SpacerNodeView({ node, selected }: NodeViewProps) {
  return (
    <NodeViewWrapper
      className={classes('rt-node rt-node-spacer', selected && 'rt-node-selected')}
      data-rich-text-spacer="1"
      style={{ height: clampSpacerHeight(node.attrs['height']) }}
    />
  );
}
