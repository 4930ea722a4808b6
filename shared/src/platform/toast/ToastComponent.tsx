import { useSyncExternalStore, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import styles from './toast.module.css';
import { Toast, toastPortalRoot, type ToastAction, type ToastType } from './toast-store';

export interface ToastRendererInput {
  type: ToastType;
  text1: string;
  text2?: string | undefined;
  hide: () => void;
  action?: ToastAction | undefined;
}
type ToastConfig = Partial<Record<ToastType, (input: ToastRendererInput) => ReactNode>>;

function ToastUI({ config }: { config: ToastConfig }) {
  const { message, visible } = useSyncExternalStore(Toast.subscribe, Toast.getState);
  if (!message) return null;
  const { type, text1, text2, props } = message;
  const render = config[type];
  return (
    <div
      className={`${styles.place} ${visible ? styles.enter : styles.leave} ${type === 'error' ? styles.shake : ''}`}
      role={type === 'error' ? 'alert' : 'status'}
      aria-live={type === 'error' ? 'assertive' : 'polite'}
      onPointerEnter={Toast.pause}
      onPointerLeave={Toast.resume}
    >
      {render ? (
        render({ type, text1, text2, hide: Toast.hide, action: props?.action })
      ) : (
        <button type="button" className={`${styles.plain} ${styles[type]}`} onClick={Toast.hide}>
          {text1}
          {text2 ? <small>{text2}</small> : null}
        </button>
      )}
    </div>
  );
}

/** The toast layer, mounted once at the root of the client. */
export function ToastComponent({ config = {} }: { config?: ToastConfig }) {
  const root = toastPortalRoot();
  const layer = <ToastUI config={config} />;
  return root ? createPortal(layer, root) : layer;
}
ToastComponent.show = Toast.show;
ToastComponent.hide = Toast.hide;
