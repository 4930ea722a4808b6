import { useEffect, useState, type ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { QRCode } from '@/design/controls/qr-code';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './download-page.module.css';
import { openAppAddress, reopenOutsideWechat } from './outside-wechat';
import { detectPlatformContext, getCurrentPageUrl, type PlatformContext } from './platform-context';
import { appStoreAddress, installers } from './site';
import { SiteFooter, SiteHeader } from './SiteFrame';
import { WechatGuide } from './WechatGuide';

/** The public page with downloads for all systems. */
export default function DownloadPage() {
  const [platform] = useState(() => detectPlatformContext());
  const [pageUrl] = useState(getCurrentPageUrl);
  const isPhone = platform.isMobile;
  return (
    <div className={styles.page} data-phone={isPhone || undefined}>
      <SiteHeader isPhone={isPhone} />
      <main className={styles.main}>
        <img className={styles.hero} src={getLocalImageSource('vostrel/fatVostrel_3x.png').uri} alt="" />
        <section className={styles.card}>
          <h1>
            像<b>「资深外贸专家」</b>的<em>AI 智能助手</em>
          </h1>
          <p>仅需用对话描述需求，AI 即与您一起思考、给判断、定打法并推动落地。</p>
          {isPhone ? (
            <PhoneDownloads platform={platform} pageUrl={pageUrl} />
          ) : (
            <WideDownloads pageUrl={pageUrl} />
          )}
        </section>
      </main>
      <SiteFooter />
    </div>
  );
}

function openStore(): void {
  const address = appStoreAddress();
  if (address) void openAppAddress(address);
}

/**
 * The downloads for phones. WeChat's browser cannot download, so the page tries to open in another browser, or shows
 * how to.
 */
function PhoneDownloads({ platform, pageUrl }: { platform: PlatformContext; pageUrl: string }) {
  const open = useOpenExternalUrl();
  const [showsGuide, setShowsGuide] = useState(false);
  const { isWeb, isWechatBrowser } = platform;
  useEffect(() => {
    if (!isWeb || !isWechatBrowser) return;
    void reopenOutsideWechat(pageUrl, platform).then((isOpened) => setShowsGuide(!isOpened));
  }, [isWeb, isWechatBrowser, pageUrl, platform]);

  const downloadOrLeaveWechat = (download: () => void) => () => {
    if (!isWechatBrowser) return download();
    setShowsGuide(true);
    void reopenOutsideWechat(pageUrl, platform);
  };
  return (
    <div className={styles.buttons}>
      <Button tone="primary" onClick={downloadOrLeaveWechat(() => open(installers().android))}>
        下载 Android 客户端
      </Button>
      <Button tone="primary" onClick={downloadOrLeaveWechat(openStore)}>
        前往 iOS App Store
      </Button>
      {showsGuide ? <WechatGuide onClose={() => setShowsGuide(false)} /> : null}
    </div>
  );
}

const Block = ({ name, children }: { name: string; children: ReactNode }) => (
  <section className={styles.block} aria-label={name}>
    <h2>{name}</h2>
    {children}
  </section>
);

function WideDownloads({ pageUrl }: { pageUrl: string }) {
  const open = useOpenExternalUrl();
  const { windows, macApple, macIntel } = installers();
  const download = (label: string, address: string) =>
    address ? (
      <Button tone="primary" onClick={() => open(address)}>
        {label}
      </Button>
    ) : null;
  return (
    <div className={styles.blocks}>
      <Block name="Windows">
        {download('下载 Windows 客户端', windows) ?? <p>Windows 下载链接尚未配置</p>}
      </Block>
      <Block name="Mac">
        {download('下载 Mac（Apple 芯片）', macApple)}
        {download('下载 Mac（Intel 芯片）', macIntel)}
        {macApple || macIntel ? null : <p>Mac 下载链接尚未配置</p>}
      </Block>
      {/* On a phone the code opens this page with the buttons for phones. */}
      <Block name="Android">
        <QRCode value={pageUrl} size={160} />
      </Block>
      <Block name="iOS">
        <QRCode value={pageUrl} size={160} />
      </Block>
    </div>
  );
}
