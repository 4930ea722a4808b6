import { getEnvVar } from '@/core/settings';
import { scrubAddresses } from '@/platform/scrub-address';

type Level = 'warning' | 'error';
type Send = (message: string, level: Level) => void;

const CONSOLE_LOGGER = 'client-console';
const MAX_WAITING = 50;
let send: Send | null = null;
const waiting: [string, Level][] = [];

const asText = (value: unknown): string => {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return value.stack ?? value.message;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
};

/** Warnings and errors go to the console as ever, and then to crash reporting. */
function forwardConsole(): void {
  let forwarding = false;
  for (const [method, level] of [
    ['warn', 'warning'],
    ['error', 'error'],
  ] as const) {
    const write = console[method].bind(console);
    console[method] = (...args: unknown[]) => {
      write(...args);
      // The reporter may itself write to the console.
      if (forwarding) return;
      forwarding = true;
      try {
        const message = scrubAddresses(args.map(asText).join(' '));
        if (send) send(message, level);
        else if (waiting.length < MAX_WAITING) waiting.push([message, level]);
      } finally {
        forwarding = false;
      }
    };
  }
}

/** The reporter itself is loaded only where a deployment has an endpoint, and never delays the first screen. */
export function startCrashReporting(): void {
  const dsn = getEnvVar('CRASH_REPORT_DSN');
  if (!dsn) return;
  forwardConsole();
  import('./crash-reporter')
    .then(({ createReporter }) => {
      send = createReporter(dsn, CONSOLE_LOGGER);
      for (const [message, level] of waiting.splice(0)) send(message, level);
    })
    .catch(() => {
      waiting.length = 0;
    });
}
