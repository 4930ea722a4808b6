import type { NodeViewProps } from '@tiptap/react';
import type { ReactNode } from 'react';
import { classes } from '@/design/controls/style';

/** The buttons of a node. Pressing them does not change the text selection. */
export function NodeBar({ children }: { children: ReactNode }) {
  return (
    // Only prevents the mouse from changing the selection; the buttons handle keys.
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions
    <div className="rt-node-bar" contentEditable={false} onMouseDown={(event) => event.preventDefault()}>
      {children}
    </div>
  );
}

interface NodeButtonProps {
  children: ReactNode;
  onPress: () => unknown;
  danger?: boolean;
  active?: boolean;
}

export function NodeButton({ children, onPress, danger = false, active = false }: NodeButtonProps) {
  return (
    <button
      type="button"
      className={classes(
        'rt-node-button',
        danger && 'rt-node-button-danger',
        active && 'rt-node-button-active',
      )}
      onClick={() => void onPress()}
    >
      {children}
    </button>
  );
}

interface RemoveButtonProps {
  view: Pick<NodeViewProps, 'deleteNode' | 'editor'>;
  children: ReactNode;
}
/** Deletes the node and focuses the editor. */
export const RemoveButton = ({ view, children }: RemoveButtonProps) => (
  <NodeButton
    danger
    onPress={() => {
      view.deleteNode();
      view.editor.commands.focus();
    }}
  >
    {children}
  </NodeButton>
);
