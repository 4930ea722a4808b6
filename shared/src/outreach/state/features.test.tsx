import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { AuthProvider } from '@/core/auth';
import { testService } from '../../../../service/testing';
import { OUTREACH_V2_FLAGS_OFF } from '../model/features';
import {
  ensureOutreachFeatures,
  getOutreachFeaturesSnapshot,
  resetOutreachFeatures,
  useOutreachV2Features,
} from './features';

const service = testService();
const PATH = '/outreach/features';
const requestCount = () => service.requests.filter(({ path }) => path === PATH).length;
beforeEach(resetOutreachFeatures);
const renderFeatures = () => renderHook(useOutreachV2Features, { wrapper: AuthProvider }).result;

test('loads once for several screens; after a failure everything is off until the window is focused again', async () => {
  service.signIn('complete');
  service.faults.add({ path: PATH, status: 500, times: 1 });
  const [one, other] = [renderFeatures(), renderFeatures()];
  await waitFor(() => expect(one.current.loading).toBe(false));
  expect(one.current).toMatchObject({ flags: OUTREACH_V2_FLAGS_OFF, error: expect.any(String) });
  expect(requestCount()).toBe(1);
  act(() => void window.dispatchEvent(new Event('focus')));
  await waitFor(() => expect(other.current).toMatchObject({ formV2Enabled: true, error: null }));
  expect(requestCount()).toBe(2);
});

test('requests nothing for guests, who have no features', async () => {
  const features = renderFeatures();
  expect(features.current).toMatchObject({ loading: false, formV2Enabled: false });
  expect(requestCount()).toBe(0);
});

test("ignores the previous user's response; the kill switch disables everything", async () => {
  service.signIn('complete');
  service.faults.add({ path: PATH, slow: 20, times: 1 });
  const previous = ensureOutreachFeatures('a');
  service.faults.add({ path: PATH, body: { data: { kill_switch: true, flags: { form_v2: true } } } });
  await Promise.all([previous, ensureOutreachFeatures('b')]);
  expect(getOutreachFeaturesSnapshot()).toMatchObject({ status: 'ready', flags: OUTREACH_V2_FLAGS_OFF });
});
