import { expect, it } from 'vitest';
import { normalizeEnvironment } from './environment';
import { developmentConfig, getEnvVar, STORED_PREFIX } from './settings';

it.each([
  ['SSE_BASE_URL', 'http://service.test/w/test/web'],
  [`${STORED_PREFIX}SSE_BASE_URL`, 'http://service.test/w/test/web'],
  ['sse_base_url', undefined],
  [' app_env ', 'prod'],
  ['API_BASE_URL', undefined],
  ['toString', undefined],
])('%s is %s', (name, value) => expect(getEnvVar(name)).toBe(value));

it('only production has the WeChat application for web sign-in', () => {
  expect(getEnvVar('WECHAT_APP_ID_WEB')).toBeTruthy();
  expect(developmentConfig).not.toHaveProperty(`${STORED_PREFIX}WECHAT_APP_ID_WEB`);
});

it.each([
  [' PRODUCTION ', 'prod'],
  ['localhost', 'local'],
  ['staging', undefined],
])('%s names the environment %s', (text, name) => expect(normalizeEnvironment(text)).toBe(name));
