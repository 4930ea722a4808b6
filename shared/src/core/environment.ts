/** The environment that the client runs in. */
export type AppEnv = 'prod' | 'dev' | 'local';

/** Prefixes of the names of public settings: in `settings.ts`, in other tools, in the build. */
export const STORED_PREFIX = 'LANCE_PUBLIC_';
export const ALTERNATIVE_PREFIX = 'PUBLIC_';
const BUILD_PREFIX = 'VITE_';

export const DEFAULT_APP_ENV: AppEnv = 'prod';
/** Checked first, so that nothing outside can select another environment. */
const BUILT_FOR = 'prod';

export const ENVIRONMENT_NAMES = [STORED_PREFIX, ALTERNATIVE_PREFIX, BUILD_PREFIX, ''].map(
  (prefix) => `${prefix}APP_ENV`,
);

const SPELLINGS: Record<string, AppEnv> = {
  prod: 'prod',
  production: 'prod',
  dev: 'dev',
  development: 'dev',
  local: 'local',
  localhost: 'local',
};

export function normalizeEnvironment(text: string | undefined): AppEnv | undefined {
  const name = text?.trim().toLowerCase() ?? '';
  return Object.hasOwn(SPELLINGS, name) ? SPELLINGS[name] : undefined;
}

export function getProcessEnv(name: string): string | undefined {
  const { process } = globalThis as { process?: { env?: Record<string, unknown> } };
  const value = process?.env?.[name];
  return typeof value === 'string' && value.trim() ? value : undefined;
}

export function resolveAppEnv(): AppEnv {
  for (const candidate of [BUILT_FOR, ...ENVIRONMENT_NAMES.map(getProcessEnv)]) {
    const environment = normalizeEnvironment(candidate);
    if (environment) return environment;
  }
  return DEFAULT_APP_ENV;
}
