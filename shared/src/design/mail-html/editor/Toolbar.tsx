import type { Editor } from '@tiptap/core';
import { useEditorState } from '@tiptap/react';
import { ControlGroup } from '@/design/controls/group';
import { Tooltip } from '@/design/controls/tooltip';
import type { ToolbarButton } from './toolbar-buttons';

interface ToolbarProps {
  editor: Editor;
  buttons: readonly ToolbarButton[];
  onLink: () => void;
  onImage: () => void;
}

/** The toolbar with formatting and insert buttons. */
export function Toolbar({ editor, buttons, onLink, onImage }: ToolbarProps) {
  const states = useEditorState({
    editor,
    selector: ({ editor: current }) =>
      buttons.map(({ isEnabled, isActive }) => ({
        enabled: isEnabled?.(current) ?? true,
        active: isActive?.(current) ?? false,
      })),
  });

  const press = ({ run }: ToolbarButton) => {
    if (run === 'link') onLink();
    else if (run === 'image') onImage();
    else run(editor.chain().focus()).run();
  };
  const groupStarts = buttons.flatMap(({ startsGroup }, index) => (startsGroup || !index ? [index] : []));
  return (
    <ControlGroup label="富文本工具栏" className="rt-toolbar">
      {groupStarts.map((start, group) => (
        <div key={start} className="rt-toolbar-group">
          {buttons.slice(start, groupStarts[group + 1]).map((button, index) => {
            const { key, label, icon: Icon, isActive } = button;
            const state = states[start + index];
            return (
              <Tooltip key={key} content={label}>
                <button
                  type="button"
                  aria-label={label}
                  aria-pressed={isActive ? state?.active : undefined}
                  disabled={!state?.enabled}
                  className="rt-toolbar-button"
                  // Keeps the focus and selection in the text.
                  onMouseDown={(event) => event.preventDefault()}
                  onClick={() => press(button)}
                >
                  <Icon size={16} />
                </button>
              </Tooltip>
            );
          })}
        </div>
      ))}
    </ControlGroup>
  );
}
