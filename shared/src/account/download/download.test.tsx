import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import DownloadPage from './DownloadPage';
import { buildExternalOpenCandidates } from './outside-wechat';
import { detectPlatformContext } from './platform-context';

const PAGE = 'HTTPS://lance.example/download?from=a b';
const SHORT = 'lance.example/download?from=a b';
const ENCODED = encodeURIComponent(PAGE);

test.each([
  {
    phone: 'Linux; Android 14; Mobile MicroMessenger/8.0',
    candidates: [
      `intent://${SHORT}#Intent;scheme=https;package=com.android.chrome;end`,
      `intent://${SHORT}#Intent;scheme=https;package=com.tencent.mtt;end`,
      `mttbrowser://url=${ENCODED}`,
    ],
  },
  {
    phone: 'iPad; CPU OS 17_0 MicroMessenger/8.0',
    candidates: [`googlechrome://${SHORT}`, `mttbrowser://url=${ENCODED}`, `x-web-search://?${ENCODED}`],
  },
  { phone: 'OpenHarmony; Mobile MicroMessenger/8.0', candidates: [] },
])('opens another browser from WeChat on $phone', ({ phone, candidates }) => {
  const platform = detectPlatformContext(phone);
  expect(platform).toMatchObject({ isMobile: true, isWechatBrowser: true });
  expect(buildExternalOpenCandidates(PAGE, platform)).toEqual(candidates);
});

test('shows how to leave WeChat if no other browser can be opened', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('OpenHarmony; Mobile MicroMessenger/8.0');
  render(<DownloadPage />);
  await userEvent.click(await screen.findByRole('button', { name: '关闭' }));
  expect(screen.queryByText(/在浏览器中打开/)).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: '下载 Android 客户端' }));
  expect(screen.getByText(/在浏览器中打开/)).toBeTruthy();
});
