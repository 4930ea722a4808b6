import { desktopToastConfig } from './renderToast';
import { ToastComponent } from './ToastComponent';

/** The toast layer as the client draws it. */
export const DesktopToasts = () => <ToastComponent config={desktopToastConfig} />;
