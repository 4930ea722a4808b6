import { beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { sendCustomOtp } from './sign-in-api';

const service = testService({ as: 'complete' });
const PATH = '/auth/otp-custom';
const request = () => sendCustomOtp({ type: 'phone', phone: '+8613800000001' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

test.each([
  ['was lost', { cutAfter: 0 }],
  ['is late', { status: 504, notJson: true }],
])('requests no second code for a minute if the response %s', async (_, fault) => {
  service.faults.add({ path: PATH, ...fault, times: 1 });
  const first = await request();
  expect(first).toMatchObject({ notice: expect.stringContaining('可能已经发出'), waitSeconds: 60 });
  expect(first.error).toBeUndefined();
  expect((await request()).waitSeconds).toBeGreaterThan(50);
  expect(service.sent(`POST ${PATH}`)).toHaveLength(1);
});

test('another code can be requested at once after a refusal, or without a network', async () => {
  service.faults.add({ path: PATH, status: 400, times: 1 });
  expect(await request()).toMatchObject({ status: 400, waitSeconds: 0 });
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false);
  service.faults.add({ path: PATH, offline: true, times: 1 });
  expect(await request()).toMatchObject({ status: 500, waitSeconds: 0 });
  expect(await request()).toMatchObject({ status: 200, waitSeconds: 60 });
});
