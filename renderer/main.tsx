import { createRoot } from 'react-dom/client';
import { createSimpleRouter } from '@/routing/router';
import { registerSessionLossHandler } from '@/shell/frame/session-loss';
import { receiveSessionsByAddress } from '@/shell/sign-in/web-handoff/arriving-session';
import { App } from './App';
import { startCrashReporting } from './crash-reporting';
import { createSimpleDesktopRouteConfig } from './route-table';
import './page-styles';

receiveSessionsByAddress();
startCrashReporting();
createSimpleRouter(createSimpleDesktopRouteConfig());
registerSessionLossHandler();
globalThis.__VOSTREL_DEV__ = window.hostBridge?.isDevelopment ?? false;

const container = document.getElementById('root');
if (container) createRoot(container).render(<App />);
else console.error('Root container not found!');
