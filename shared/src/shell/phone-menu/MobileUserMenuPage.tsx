/*
 * Shows the account menu as rows of commands, followed by a separate sign-out row. The same list
 * serves the native app and phone-wide browser pages: some entries exist only in the app, and
 * opening a screen goes through the phone navigator if there is one, otherwise through the web
 * router. Help and shared links open on top of the menu, controlled by local state.
 */
import { Bell, CircleHelp, Info, Link, Lock, LogOut, Send, User, type LucideIcon } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { PhonePage, type PhonePageProps } from '@/account/phone/PhonePage';
import { NewsDot, PhoneRow, PhoneRows } from '@/account/phone/PhoneRows';
import { getEnvVar } from '@/core/settings';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { MobileWebView } from '@/design/controls/phone';
import { useIsPhone } from '@/design/theme';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { useSignOut } from '@/navigation/sign-out';
import { nativeServices } from '@/platform/native-services';
import { isNativeMobile } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { MOBILE_ROUTES } from '@/routing/phone-screens';
import { SharingModal } from '../slots';

/**
 * A row of the menu. The label doubles as the React key, so it must be unique in the list; value
 * is optional extra content for the row.
 */
interface Entry {
  label: string;
  Icon: LucideIcon;
  value?: ReactNode;
  run: () => unknown;
}
const { USER, ACCOUNT_SECURITY, NOTIFICATION_SETTINGS, ABOUT } = MOBILE_ROUTES.PROFILE;
const HELP = '帮助与反馈';

/** The account menu "我的" on phones and phone-wide pages. */
export default function MobileUserMenuPage({ navigation: phoneNavigator }: PhonePageProps) {
  // Takes the store itself instead of subscribing, so typing in the chat does not render this page
  // again. Handlers read the state when they run.
  const navigationStore = navigationContext.useStoreApi();
  const isPhoneWide = useIsPhone();
  const openExternal = useOpenExternalUrl();
  const signOut = useSignOut();
  // Null means closed; a string is the address that the web view shows.
  const [help, setHelp] = useState<string | null>(null);
  const [showsLinks, setShowsLinks] = useState(false);

  /** Opens a screen of the phone app's navigation stack, or the corresponding page in a browser. */
  const open = (screen: string, path: string) => {
    // The pages behind the menu have no bottom tabs. The setter merges, so the rest of the layout
    // state stays.
    navigationStore.getState().setMobileNavState({ showBottomNav: false });
    if (phoneNavigator) phoneNavigator.navigate(screen);
    else navigation.navigate(path);
  };
  const openAccount = (screen: string, path: string) => {
    // Not awaited: the screen opens at once with the known user record and changes when the new
    // one arrives.
    void navigationStore.getState().refreshUserInfo();
    open(screen, path);
  };
  // Undefined in a browser, and also in an app that does not supply these screens; both outreach
  // entries are then left out.
  const outreach = isNativeMobile() ? nativeServices().outreachScreens : undefined;

  const entries: Entry[] = [
    { label: '个人资料', Icon: User, run: () => openAccount(USER, ROUTES.MOBILE_PROFILE_FORM) },
    {
      label: '账号与安全',
      Icon: Lock,
      run: () => openAccount(ACCOUNT_SECURITY, ROUTES.MOBILE_ACCOUNT_SECURITY),
    },
    ...(outreach
      ? [
          { label: '消息中心', Icon: Bell, run: outreach.openMessageCenter },
          { label: '触达账号配置', Icon: Send, run: outreach.openAccounts },
        ]
      : []),
    ...(isNativeMobile()
      ? [
          {
            label: '消息通知',
            Icon: Bell,
            // Only the app has this entry and the one about the app itself.
            run: () => open(NOTIFICATION_SETTINGS, ROUTES.MOBILE_NOTIFICATION_SETTINGS),
          },
        ]
      : []),
    { label: '我共享的链接', Icon: Link, run: () => setShowsLinks(true) },
    {
      label: HELP,
      Icon: CircleHelp,
      run() {
        // Read on each tap. In the app an empty setting becomes null, so the web view stays closed
        // instead of opening without an address.
        const form = getEnvVar('FEEDBACK_FORM_URL', '');
        if (isNativeMobile()) setHelp(form || null);
        else openExternal(form);
      },
    },
    ...(isNativeMobile()
      ? [
          {
            label: '关于澜策',
            Icon: Info,
            value: <Version />,
            run: () => open(ABOUT, ROUTES.MOBILE_ABOUT_UZO),
          },
        ]
      : []),
  ];

  // In the app this asks first, if the platform offers a dialog, and a refusal ends it before
  // anything has changed. In a browser, or without a dialog, it signs out directly.
  const confirmSignOut = async () => {
    const { ask } = nativeServices();
    const question = {
      title: '确认登出',
      message: '确定要退出登录吗？',
      cancelText: '取消',
      confirmText: '确认',
    };
    if (isNativeMobile() && ask && !(await ask({ ...question, isDestructive: true }))) return;
    await signOut();
    // Runs after the sign-out has finished. It replaces the whole stack with the login screen, so
    // going back cannot return to the account pages. Without a phone navigator nothing happens
    // here.
    phoneNavigator?.reset({ index: 0, routes: [{ name: MOBILE_ROUTES.LOGIN }] });
  };

  return (
    // Phone-wide pages have tabs. If the window was widened, they are gone, and a back button is needed.
    <PhonePage title="我的" goBack={isPhoneWide ? null : () => navigation.navigate(ROUTES.CHAT)}>
      <PhoneRows label="我的">
        {entries.map(({ label, Icon, value, run }) => (
          <PhoneRow key={label} name={label} Icon={Icon} value={value} onOpen={run} />
        ))}
      </PhoneRows>
      <PhoneRows label="登出">
        <PhoneRow name="登出" Icon={LogOut} isDanger onOpen={confirmSignOut} />
      </PhoneRows>
      <MobileWebView visible={help !== null} url={help ?? ''} title={HELP} onClose={() => setHelp(null)} />
      {showsLinks ? <SharingModal isOpen onClose={() => setShowsLinks(false)} /> : null}
    </PhonePage>
  );
}

/**
 * A component of its own, so that only this text subscribes to the store and renders again when a
 * new version becomes known.
 */
function Version() {
  const hasNewVersion = useNavigationContext((state) => state.hasNewVersion);
  return (
    <>
      {hasNewVersion ? <NewsDot /> : null} 版本 {getEnvVar('MOBILE_APP_VERSION')}
    </>
  );
}
