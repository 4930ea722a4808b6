import { logWhileLoading } from '@/platform/log-while-loading';
import {
  ALTERNATIVE_PREFIX,
  ENVIRONMENT_NAMES,
  resolveAppEnv,
  STORED_PREFIX,
  type AppEnv,
} from './environment';

export {
  DEFAULT_APP_ENV,
  getProcessEnv,
  normalizeEnvironment,
  resolveAppEnv,
  STORED_PREFIX,
  type AppEnv,
} from './environment';

/**
 * The client's settings by name. Addresses, keys and identifiers belong to the deployment: whatever serves the page, such as the
 * host, writes them into it as `<script type="application/json" id="deployment">`. Versions, switches and numbers are defined here.
 */
type EnvConfig = Readonly<Record<string, string>>;

/** Settings that the deployment supplies. `.env.example` explains each. */
export const DEPLOYMENT_SETTINGS = [
  'SSE_BASE_URL',
  'SUPABASE_URL',
  'SUPABASE_ANON_KEY',
  'ANDROID_APP_QA_CODE_PATH',
  'ANDROID_APP_DOWNLOAD_URL',
  'IOS_APP_STORE_ID',
  'DESKTOP_WINDOWS_DOWNLOAD_URL',
  'DESKTOP_MAC_APPLE_DOWNLOAD_URL',
  'DESKTOP_MAC_INTEL_DOWNLOAD_URL',
  'BIND_PHONE_PASSWORD_LOGIN_BYPASS_EMAILS',
  'WECHAT_APP_ID',
  'WECHAT_APP_ID_WEB',
  'WECHAT_AUTHORIZE_URL',
  'DOMAIN',
  'JPUSH_APP_KEY',
  'FEEDBACK_FORM_URL',
  'INVITATION_WIKI_URL',
  'OLD_USER_QUESTIONNAIRE_URL',
  'NEW_USER_QUESTIONNAIRE_URL',
  'HELP_URL',
  'OUTREACH_HELP_URL',
  'FLAG_IMAGE_URL',
  'CRASH_REPORT_DSN',
  'STORAGE_SCRAMBLING_KEY',
  'SITE_DEVELOPMENT_HOST',
] as const;
type DeploymentSettings = Partial<Record<(typeof DEPLOYMENT_SETTINGS)[number], string>>;

/** Reads the deployment settings from the page. */
function readDeployment(): DeploymentSettings {
  if (typeof document === 'undefined') return {};
  const text = document.getElementById('deployment')?.textContent;
  if (!text) return {};
  try {
    return JSON.parse(text) as DeploymentSettings;
  } catch (error) {
    console.error('[settings] The deployment settings cannot be parsed:', error);
    return {};
  }
}

/** Merges the settings of one environment; their names get the prefix of public settings. */
function createConfig(own: Record<string, string>, deployment: DeploymentSettings): EnvConfig {
  const entries = Object.entries({ ...own, ...deployment }).filter(([, value]) => typeof value === 'string');
  return Object.fromEntries(entries.map(([name, value]) => [STORED_PREFIX + name, value]));
}

const deployment = readDeployment();
/** The development environments have no WeChat application for web pages. */
const { WECHAT_APP_ID_WEB: _, ...developmentDeployment } = deployment;

const productionConfig = createConfig(
  {
    MOBILE_APP_VERSION: '1.5.87',
    DESKTOP_APP_VERSION: '1.5.131',
    WEB_APP_VERSION: '1.9.235',
    EMAIL_ENABLED: 'false',
    ENABLE_WECHAT_LOGIN: 'true',
    JPUSH_CHANNEL: 'default',
    JPUSH_PRODUCTION: 'true',
    ENABLE_MONTHLY_PRICE: 'true',
    ONBOARDING_REPLAY_MESSAGE_ID: '13708',
  },
  deployment,
);
export const developmentConfig = createConfig(
  {
    MOBILE_APP_VERSION: '1.4.23.2',
    DESKTOP_APP_VERSION: '1.5.88',
    WEB_APP_VERSION: '1.9.258',
    EMAIL_ENABLED: 'false',
    ENABLE_WECHAT_LOGIN: 'false',
    JPUSH_CHANNEL: 'default',
    JPUSH_PRODUCTION: 'false',
    ENABLE_MONTHLY_PRICE: 'true',
    ONBOARDING_REPLAY_MESSAGE_ID: '1206',
  },
  developmentDeployment,
);
const localDevelopmentConfig: EnvConfig = {
  ...developmentConfig,
  [`${STORED_PREFIX}SSE_BASE_URL`]: 'http://127.0.0.1:8089/web',
  [`${STORED_PREFIX}WEB_APP_VERSION`]: '1.9.235',
};

const envConfigs: Record<AppEnv, EnvConfig> = {
  prod: productionConfig,
  dev: developmentConfig,
  local: localDevelopmentConfig,
};

/** The desktop client always uses the production settings. */
export const APP_ENV = resolveAppEnv();
const activeConfig = envConfigs[APP_ENV];
logWhileLoading(`🌍 Current Environment: ${APP_ENV.toUpperCase()}`);

/** Returns a setting by its name, with or without a prefix. */
export function getEnvVar(name: string): string | undefined;
export function getEnvVar(name: string, fallback: string): string;
export function getEnvVar(name: string, fallback?: string): string | undefined {
  if (ENVIRONMENT_NAMES.includes(name.trim().toUpperCase())) return APP_ENV;
  for (const key of [name, STORED_PREFIX + name, ALTERNATIVE_PREFIX + name]) {
    if (Object.hasOwn(activeConfig, key)) return activeConfig[key];
  }
  return fallback;
}

/** A switch is on only when its value is exactly "true". */
export const isSwitchedOn = (name: string): boolean => getEnvVar(name, 'false') === 'true';
