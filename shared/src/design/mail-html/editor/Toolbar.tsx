import type { Editor } from '@tiptap/core';
import { useEditorState } from '@tiptap/react';
import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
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
  return (
    <ControlGroup label="富文本工具栏" className="rt-toolbar">
      {buttons.map((button, index) => {
        const { key, label, icon: Icon, startsGroup, isActive } = button;
        return (
          <Tooltip key={key} content={label}>
            <button
              type="button"
              aria-label={label}
              aria-pressed={isActive ? states[index]?.active : undefined}
              disabled={!states[index]?.enabled}
              className={classes('rt-toolbar-button', startsGroup && index > 0 && 'rt-toolbar-group')}
              // Keeps the focus and selection in the text.
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => press(button)}
            >
              <Icon size={16} />
            </button>
          </Tooltip>
        );
      })}
    </ControlGroup>
  );
}
