export { showInTurn } from './show-in-turn';
export { Toast, type ToastAction, type ToastMessage, type ToastType } from './toast-store';
export { ToastComponent } from './ToastComponent';
export { desktopToastConfig, renderToast } from './renderToast';
