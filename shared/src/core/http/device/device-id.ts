import { nativeServices } from '@/platform/native-services';
import { randomUuid } from '../../random-id';

const DEVICE_ID_KEY = '@sable-wren/device-id';

function temporaryId(failure: unknown): string {
  console.warn('[DeviceInfo] The device id cannot be stored:', failure);
  return `temp-${randomUuid()}`;
}

/** Whether an id is a valid header value; a damaged one would make every request fail. */
const isUsable = (id: string | null | undefined): id is string => /^[\x21-\x7e]+$/.test(id ?? '');

export async function getWebDeviceId(): Promise<string> {
  try {
    const stored = localStorage.getItem(DEVICE_ID_KEY);
    if (isUsable(stored)) return stored;
    const id = randomUuid();
    localStorage.setItem(DEVICE_ID_KEY, id);
    return id;
  } catch (error) {
    return temporaryId(error);
  }
}

export async function getNativeDeviceId(): Promise<string> {
  const { device, store } = nativeServices();
  try {
    const own = await device?.uniqueId?.().catch(() => undefined);
    if (isUsable(own)) return own;
    if (!store) throw new Error('no store');
    const stored = await store.getItem(DEVICE_ID_KEY);
    if (isUsable(stored)) return stored;
    const id = randomUuid();
    await store.setItem(DEVICE_ID_KEY, id);
    return id;
  } catch (error) {
    return temporaryId(error);
  }
}
