import { createRoot } from 'react-dom/client';
import { keepFocusInPage } from '@/design/overlay';
import { createSimpleRouter } from '@/routing/router';
import { registerSessionLossHandler } from '@/shell/frame/session-loss';
import { receiveSessionsByAddress } from '@/shell/sign-in/web-handoff/arriving-session';
import { App } from './App';
import { startCrashReporting } from './crash-reporting';
import { createSimpleDesktopRouteConfig } from './route-table';
import './page-styles';

// What a domain puts into the places that others keep for it.
import.meta.glob('../shared/src/*/fill-slots.ts', { eager: true });

receiveSessionsByAddress();
startCrashReporting();
console.info('[client] reporting is set up');
createSimpleRouter(createSimpleDesktopRouteConfig());
console.info('[client] the router is there');
registerSessionLossHandler();
keepFocusInPage();
globalThis.__VOSTREL_DEV__ = window.hostBridge?.isDevelopment ?? false;

const container = document.getElementById('root');
if (container) {
  createRoot(container).render(<App />);
  console.info('[client] drawn');
} else console.error('Root container not found!');
