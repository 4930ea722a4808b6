import { createRoot } from 'react-dom/client';
import { limitPastedMarks } from '@/design/controls/input/limit-pasted-marks';
import { restoreLostFocus, trackFieldPresses } from '@/design/overlay';
import { afterFirstScreen } from '@/platform/later-part';
import { logWhileLoading } from '@/platform/log-while-loading';
import { createSimpleRouter } from '@/routing/router';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';
import { registerSessionLossHandler } from '@/shell/frame/session-loss';
import { receiveSessionsByAddress } from '@/shell/sign-in/web-handoff/arriving-session';
import { App } from './App';
import { startCrashReporting } from './crash-reporting';
import { prepareFirstScreen } from './first-screen';
import { reportMissingCode } from './missing-code';
import { createSimpleDesktopRouteConfig } from './route-table';
import './page-styles';

// Registers the components that domains render in the slots of other domains.
import.meta.glob('../shared/src/{*,*/*}/fill-slots.ts', { eager: true });

receiveSessionsByAddress();
startCrashReporting();
logWhileLoading('[client] reporting is set up');
createSimpleRouter(createSimpleDesktopRouteConfig()).setAdapter(createSimpleDesktopAdapter());
logWhileLoading('[client] the router is there');
registerSessionLossHandler();
restoreLostFocus();
trackFieldPresses();
// Not deferred: a text pasted while the first screen loads would freeze the window.
limitPastedMarks();
afterFirstScreen(async () => (await import('./after-first-screen')).startDeferredFeatures());
reportMissingCode();
globalThis.__VOSTREL_DEV__ = window.hostBridge?.isDevelopment ?? false;

/** Nobody presses two keys sooner. */
const PRESS_GUARD_DELAY_MS = 200;

const container = document.getElementById('root');
if (container) {
  void prepareFirstScreen().then((auth) => {
    createRoot(container).render(<App auth={auth} />);
    console.info('[client] drawn');
    // Needed before the page is idle, but not for the first screen: the first button may already focus a text field.
    setTimeout(() => {
      void import('@/design/overlay/accidental-press').then((guard) => guard.ignoreAccidentalPresses());
    }, PRESS_GUARD_DELAY_MS);
  });
} else console.error('Root container not found!');
