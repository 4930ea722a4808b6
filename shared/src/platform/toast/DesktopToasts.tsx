import { desktopToastConfig } from './renderToast';
import { ToastComponent } from './ToastComponent';

/** The toast layer of the desktop client. */
export const DesktopToasts = () => <ToastComponent config={desktopToastConfig} />;
