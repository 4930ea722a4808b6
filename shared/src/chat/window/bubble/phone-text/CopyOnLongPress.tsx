import { Copy, TextSelect } from 'lucide-react';
import { useRef, useState, type PointerEvent, type ReactNode } from 'react';
import { OverlayPortal, useDialog } from '@/design/overlay';
import type { ChatMessage } from '@/conversation/types';
import { isNativeMobile } from '@/platform/platform';
import { copyText } from '../actions/copy-text';
import { textOrEmpty } from '@/platform/read-value';
import { MarkdownSelectionModal } from './MarkdownSelectionModal';
import { menuLeft } from './menu-left';
import styles from './phone-text.module.css';

const LONG_PRESS_MS = 500;
/** Pointer moves beyond this distance are scrolling, in px. */
const MAX_MOVE = 10;

interface MenuPosition {
  left: number;
  top: number;
}

/** On phones a long press on the working steps opens a menu to copy their text. */
export function CopyOnLongPress({ message, children }: { message: ChatMessage; children: ReactNode }) {
  return isNativeMobile() && textOrEmpty(message.status) ? (
    <Pressable message={message}>{children}</Pressable>
  ) : (
    children
  );
}

function Pressable({ message, children }: { message: ChatMessage; children: ReactNode }) {
  const [menu, setMenu] = useState<MenuPosition | null>(null);
  const [isSelecting, setIsSelecting] = useState(false);
  const press = useRef({ timer: 0, x: 0, y: 0 });
  const status = textOrEmpty(message.status);
  const end = () => window.clearTimeout(press.current.timer);
  const begin = ({ clientX: x, clientY: y }: PointerEvent) => {
    end();
    const open = () => setMenu({ left: menuLeft(x, window.innerWidth), top: y });
    press.current = { timer: window.setTimeout(open, LONG_PRESS_MS), x, y };
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > MAX_MOVE) end();
  };
  return (
    <div
      className={styles.press}
      onPointerDown={begin}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={end}
      onContextMenu={(event) => event.preventDefault()}
    >
      {children}
      {menu ? (
        <OverlayPortal layer="modal" fades>
          <StatusMenu
            place={menu}
            onClose={() => setMenu(null)}
            onCopy={() => void copyText(status)}
            onSelect={message.type === 'SYSTEM' ? () => setIsSelecting(true) : undefined}
          />
        </OverlayPortal>
      ) : null}
      <MarkdownSelectionModal visible={isSelecting} content={status} onClose={() => setIsSelecting(false)} />
    </div>
  );
}

interface StatusMenuProps {
  place: MenuPosition;
  onClose: () => void;
  onCopy: () => void;
  onSelect: (() => void) | undefined;
}

function StatusMenu({ place, onClose, onCopy, onSelect }: StatusMenuProps) {
  const dialog = useDialog({ name: '思考内容', onDismiss: onClose });
  const after = (run: () => void) => () => {
    onClose();
    run();
  };
  return (
    <>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- Escape closes it too */}
      <div className={styles.cover} onClick={onClose} />
      <div {...dialog} className={styles.menu} style={place}>
        <button type="button" onClick={after(onCopy)}>
          <Copy size={16} aria-hidden />
          复制
        </button>
        {onSelect ? (
          <button type="button" onClick={after(onSelect)}>
            <TextSelect size={16} aria-hidden />
            选择文字
          </button>
        ) : null}
      </div>
    </>
  );
}
