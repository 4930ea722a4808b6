import { NodeViewWrapper, type NodeViewProps } from '@tiptap/react';
import { classes } from '@/design/controls/style';
import { WebRichTextViewer } from '../viewer';
import { useRichTextEditor } from './editor-context';
import { NodeBar, RemoveButton } from './NodeBar';

/** A table as the reader of the mail will see it. */
export function TableNodeView(view: NodeViewProps) {
  const { readOnly, resolveImageSrc } = useRichTextEditor();
  return (
    <NodeViewWrapper
      className={classes('rt-node', view.selected && 'rt-node-selected')}
      data-rich-text-table="1"
      data-drag-handle=""
      contentEditable={false}
    >
      <div className="rt-table">
        <WebRichTextViewer value={view.node.attrs['html'] as string} resolveImageSrc={resolveImageSrc} />
      </div>
      {readOnly ? null : (
        <NodeBar>
          <RemoveButton view={view}>删除</RemoveButton>
        </NodeBar>
      )}
    </NodeViewWrapper>
  );
}
