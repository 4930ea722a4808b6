import { useEffect, useRef, useState, type ReactNode } from 'react';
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

/** Hands out the client for every system, to everybody. */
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

/** WeChat's browser downloads nothing: there the page tries to open in another one, or shows the way. */
function PhoneDownloads({ platform, pageUrl }: { platform: PlatformContext; pageUrl: string }) {
  const open = useOpenExternalUrl();
  const [isGuided, setGuided] = useState(false);
  const hasTried = useRef(false);
  const { isWeb, isWechatBrowser } = platform;
  useEffect(() => {
    if (!isWeb || !isWechatBrowser || hasTried.current) return;
    hasTried.current = true;
    void reopenOutsideWechat(pageUrl, platform).then((isOpened) => setGuided(!isOpened));
  }, [isWeb, isWechatBrowser, pageUrl, platform]);

  const orLeaveWechat = (download: () => void) => () => {
    if (!isWechatBrowser) return download();
    setGuided(true);
    void reopenOutsideWechat(pageUrl, platform);
  };
  return (
    <div className={styles.buttons}>
      <Button tone="primary" onClick={orLeaveWechat(() => open(installers().android))}>
        下载 Android 客户端
      </Button>
      <Button tone="primary" onClick={orLeaveWechat(openStore)}>
        前往 iOS App Store
      </Button>
      {isGuided ? <WechatGuide onClose={() => setGuided(false)} /> : null}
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
      {/* A phone that reads the code finds this page with the buttons for phones. */}
      <Block name="Android">
        <QRCode value={pageUrl} size={160} />
      </Block>
      <Block name="iOS">
        <QRCode value={pageUrl} size={160} />
      </Block>
    </div>
  );
}
