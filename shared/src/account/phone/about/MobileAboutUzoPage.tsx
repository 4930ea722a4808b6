import { useStore } from 'zustand';
import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { useNavigationContext } from '@/navigation/navigation-context';
import { getLocalImageSource } from '@/platform/local-image';
import { MOBILE_ROUTES } from '@/routing/phone-screens';
import { backToMenu, PhonePage, type PhonePageProps } from '../PhonePage';
import { NewsDot, PhoneRow, PhoneRows } from '../PhoneRows';
import styles from './about.module.css';
import { packageDownload, updateApp } from './update-app';

/** The public register of web site operators. */
const SITE_REGISTER = 'https://beian.miit.gov.cn/';
const THIS_YEAR = new Date().getFullYear();

/** The phone app's version, its update and the legal texts. */
export default function MobileAboutUzoPage({ navigation }: PhonePageProps) {
  const newest = useNavigationContext((state) => state.versionList[0]?.version);
  const hasNewVersion = useNavigationContext((state) => state.hasNewVersion);
  const percent = useStore(packageDownload, (state) => state.percent);
  const openExternal = useOpenExternalUrl();
  const { FEATURE_INTRO, TERMS, PRIVACY } = MOBILE_ROUTES.PROFILE;
  const openDocument = (screen: string, path: string) =>
    navigation ? navigation.navigate(screen) : openExternal(serviceWebAddress(path));
  return (
    <PhonePage title="关于澜策" goBack={backToMenu(navigation)}>
      <div className={styles.product}>
        <img
          src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri}
          width={120}
          height={120}
          alt="澜策"
        />
        <strong>澜策</strong>
        <span>Version {getEnvVar('MOBILE_APP_VERSION')}</span>
      </div>
      <PhoneRows label="关于澜策">
        {navigation ? <PhoneRow name="功能介绍" onOpen={() => navigation.navigate(FEATURE_INTRO)} /> : null}
        <PhoneRow
          name="版本更新"
          value={percent === null ? hasNewVersion && <NewsDot /> : `${percent}%`}
          onOpen={() => updateApp(newest)}
        />
        <PhoneRow name="服务条款" onOpen={() => openDocument(TERMS, '/terms')} />
        <PhoneRow name="隐私政策" onOpen={() => openDocument(PRIVACY, '/privacy')} />
      </PhoneRows>
      <footer className={styles.legal}>
        <button type="button" onClick={() => openExternal(SITE_REGISTER)}>
          网站备案信息查询
        </button>
        <p>© {THIS_YEAR} 澜策 版权所有</p>
      </footer>
    </PhonePage>
  );
}
