import { expect, test } from 'vitest';
import { deploymentSettings } from './before-pack.mjs';

test("a package contains the client's settings, but no other values of the file", async () => {
  const settings = await deploymentSettings('SSE_BASE_URL=https://api.example/web\nCSC_KEY_PASSWORD=secret');
  expect(JSON.parse(JSON.stringify(settings))).toEqual({ SSE_BASE_URL: 'https://api.example/web' });
});
