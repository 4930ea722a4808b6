import { afterEach, expect, test, vi } from 'vitest';
import { setNativeServices } from '@/platform/native-services';
import type { NativePhotos } from '@/platform/phone-services';
import { Toast } from '@/platform/toast';
import { savePicture } from './save-picture';

afterEach(() => setNativeServices({}));

test.each([
  { case: 'allowed', isAllowed: true, isSaved: true, says: '图片已保存到相册' },
  { case: 'not allowed', isAllowed: false, isSaved: false, says: '需要相册权限才能保存图片' },
  { case: 'full', isAllowed: true, failure: new Error('full'), isSaved: false, says: '保存失败' },
])('shows "$says" on a phone whose photo access is $case', async ({ isAllowed, failure, isSaved, says }) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const save = vi.fn<NativePhotos['save']>(async () => {
    if (failure) throw failure;
  });
  setNativeServices({ photos: { isPermitted: async () => isAllowed, save } });
  expect(await savePicture('data:image/png;base64,AA==')).toBe(isSaved);
  expect(Toast.getState().message?.text1).toBe(says);
  expect(save.mock.calls.map(([{ base64 }]) => base64)).toEqual(isAllowed ? ['AA=='] : []);
});
