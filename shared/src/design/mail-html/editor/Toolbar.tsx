import type { Editor } from '@tiptap/core';
import { useEditorState } from '@tiptap/react';
import { useState, type KeyboardEvent } from 'react';
import { classes } from '@/design/controls/style';
import { Tooltip } from '@/design/controls/tooltip';
import type { ToolbarButton } from './toolbar-buttons';

interface ToolbarProps {
  editor: Editor;
  buttons: readonly ToolbarButton[];
  onLink: () => void;
  onImage: () => void;
}

const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  Home: -Infinity,
  End: Infinity,
};

function moveFocus(event: KeyboardEvent<HTMLDivElement>): void {
  const step = STEPS[event.key];
  if (step === undefined) return;
  event.preventDefault();
  const all = Array.from(event.currentTarget.querySelectorAll<HTMLButtonElement>('button:enabled'));
  const next = all.indexOf(document.activeElement as HTMLButtonElement) + step;
  all.at(Math.min(Math.max(next, 0), all.length - 1))?.focus();
}

/** The formats as buttons: one stop for the Tab key, the arrow keys go from button to button. */
export function Toolbar({ editor, buttons, onLink, onImage }: ToolbarProps) {
  const [reached, setReached] = useState('');
  const states = useEditorState({
    editor,
    selector: ({ editor: current }) =>
      buttons.map(({ isEnabled, isActive }) => ({
        enabled: isEnabled?.(current) ?? true,
        active: isActive?.(current) ?? false,
      })),
  });
  const enabled = buttons.filter((_, index) => states[index]?.enabled);
  const tabStop = (enabled.find(({ key }) => key === reached) ?? enabled[0])?.key;

  const press = ({ run }: ToolbarButton) => {
    if (run === 'link') onLink();
    else if (run === 'image') onImage();
    else run(editor.chain().focus()).run();
  };
  return (
    <div role="toolbar" aria-label="富文本工具栏" tabIndex={-1} className="rt-toolbar" onKeyDown={moveFocus}>
      {buttons.map((button, index) => {
        const { key, label, icon: Icon, startsGroup, isActive } = button;
        return (
          <Tooltip key={key} content={label}>
            <button
              type="button"
              aria-label={label}
              aria-pressed={isActive ? states[index]?.active : undefined}
              disabled={!states[index]?.enabled}
              tabIndex={key === tabStop ? 0 : -1}
              className={classes('rt-toolbar-button', startsGroup && index > 0 && 'rt-toolbar-group')}
              onFocus={() => setReached(key)}
              // The text keeps the focus and its selection.
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => press(button)}
            >
              <Icon size={16} />
            </button>
          </Tooltip>
        );
      })}
    </div>
  );
}
