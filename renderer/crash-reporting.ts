import { getEnvVar } from '@/core/settings';
import { scrubAddresses } from '@/platform/scrub-address';

type Level = 'warning' | 'error';
type Send = (message: string, level: Level) => void;

const CONSOLE_LOGGER = 'client-console';
const MAX_PENDING = 50;
let send: Send | null = null;
const pending: [string, Level][] = [];

const asText = (value: unknown): string => {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return value.stack ?? value.message;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
};

/** Also sends console warnings and errors to the crash reporter. */
function forwardConsole(): void {
  let forwarding = false;
  for (const [method, level] of [
    ['warn', 'warning'],
    ['error', 'error'],
  ] as const) {
    const writeToConsole = console[method].bind(console);
    console[method] = (...args: unknown[]) => {
      writeToConsole(...args);
      // The reporter itself may write to the console.
      if (forwarding) return;
      forwarding = true;
      try {
        const message = scrubAddresses(args.map(asText).join(' '));
        if (send) send(message, level);
        else if (pending.length < MAX_PENDING) pending.push([message, level]);
      } finally {
        forwarding = false;
      }
    };
  }
}

/** Loads the crash reporter if the deployment has an endpoint, without delaying the first screen. */
export function startCrashReporting(): void {
  const dsn = getEnvVar('CRASH_REPORT_DSN');
  if (!dsn) return;
  forwardConsole();
  import('./crash-reporter')
    .then(({ createReporter }) => {
      send = createReporter(dsn, CONSOLE_LOGGER);
      for (const [message, level] of pending.splice(0)) send(message, level);
    })
    .catch(() => {
      pending.length = 0;
    });
}
