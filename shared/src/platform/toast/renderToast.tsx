import { CircleCheck, CircleX, Info, TriangleAlert } from 'lucide-react';
import type { ToastRendererInput } from './ToastComponent';
import type { ToastAction, ToastType } from './toast-store';
import styles from './toast.module.css';

const ICONS = { success: CircleCheck, error: CircleX, warning: TriangleAlert, info: Info };

export function renderToast(text: string, type: ToastType, hide: () => void, action?: ToastAction) {
  const Icon = ICONS[type];
  const runAction = (event: React.MouseEvent) => {
    event.stopPropagation();
    hide();
    action?.onPress();
  };
  return (
    <div className={`${styles.body} ${styles[type]}`}>
      <Icon className={styles.icon} size={20} aria-hidden />
      <span className={styles.text}>{text}</span>
      {action ? (
        <button type="button" className={styles.action} onClick={runAction}>
          {action.label}
        </button>
      ) : null}
      <button type="button" className={styles.close} aria-label="关闭" onClick={hide}>
        ×
      </button>
    </div>
  );
}

/** Desktop toasts only show `text1`; `text2` is for phones. */
const render = ({ text1, type, hide, action }: ToastRendererInput) => renderToast(text1, type, hide, action);
export const desktopToastConfig = { success: render, error: render, warning: render, info: render };
