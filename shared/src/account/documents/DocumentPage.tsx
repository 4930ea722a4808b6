import { ArrowLeft, ChevronLeft } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { Card } from '@/design/controls/card';
import { EmptyNotice } from '@/design/controls/loading';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { Loaded } from '@/design/screen';
import { useScreenFlag } from '@/design/theme';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import styles from './document-page.module.css';
import { DOCUMENTS, type PublicDocument } from './documents';
import { useDocument } from './use-document';

function goBack(back: PublicDocument['back'], isPhoneWide: boolean): void {
  if (back === 'phone-about' && isPhoneWide) navigation.navigate(ROUTES.MOBILE_ABOUT_UZO);
  else if (back !== 'sign-in' && navigation.canGoBack()) navigation.goBack();
  else navigation.navigate(ROUTES.LOGIN);
}

/** Shows the public document of the current address. */
export default function DocumentPage() {
  const document = DOCUMENTS[useCurrentRoutePath()];
  return document ? <DocumentView document={document} /> : null;
}

function DocumentView({ document: { key, heading, back } }: { document: PublicDocument }) {
  const isPhoneWide = useScreenFlag((screen) => screen.isMobileWeb);
  const isForPhones = back === 'phone-about';
  return (
    <section className={styles.page} aria-label={heading} data-phone={isForPhones || undefined}>
      <header className={styles.head}>
        <IconButton
          Icon={isForPhones ? ArrowLeft : ChevronLeft}
          label="返回"
          className={styles.back}
          onClick={() => goBack(back, isPhoneWide)}
        />
        <h1 className={styles.heading}>{heading}</h1>
      </header>
      <div
        key={key}
        className={styles.body}
        // Focusable, so that it can be scrolled with the keyboard.
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
        tabIndex={0}
        role="region"
        aria-label="正文"
        data-sw-ring="inset"
      >
        <Loaded reading={useDocument(key)} name={heading}>
          {(text) => {
            if (!text) return <EmptyNotice text="暂无内容" />;
            const content = <StreamMarkdownWrapper content={text} isVerySmallScreen={false} />;
            return isForPhones ? content : <Card>{content}</Card>;
          }}
        </Loaded>
      </div>
    </section>
  );
}
