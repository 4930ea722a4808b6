import { BookOpen, X } from 'lucide-react';
import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { optionalData } from '@/core/reading';
import { Button, IconButton } from '@/design/controls/button';
import { useKbOverview } from '@/knowledge-base/use-kb-overview';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './banners.module.css';
import { dismissalKey, readDismissed, writeDismissed } from './kb-banner-dismissal';

/** False while the state is unknown. */
function useKnowledgeBaseUnbuilt(): boolean {
  const profile = optionalData(useKbOverview());
  return profile !== undefined && !profile.binding;
}

/** Invites the user to create the company profile, which improves all answers. */
export function ChatKbSetupBanner({ topInset }: { topInset: number }) {
  const isUnbuilt = useKnowledgeBaseUnbuilt();
  const key = dismissalKey(useAuthContext((state) => state.authData?.userId));
  const [closedKey, setClosedKey] = useState<string | null>(null);
  if (!isUnbuilt || closedKey === key || readDismissed(key)) return null;
  return (
    <section className={styles.profile} style={{ marginTop: topInset }} aria-label="企业档案引导">
      <span className={styles.book}>
        <BookOpen size={18} aria-hidden />
      </span>
      <div className={styles.words}>
        <strong>先建企业档案，让获客、触达、开发信和背调都更准</strong>
        <p>补充官网、产品目录或验厂报告，澜策会记住你的产品、产能和底线，四项能力的输出质量都会明显提升。</p>
      </div>
      <Button
        tone="primary"
        size="small"
        onClick={() => navigation.navigate(NAVIGATION_ROUTES.KNOWLEDGE_BASE)}
      >
        去建立企业档案
      </Button>
      <IconButton
        Icon={X}
        label="关闭档案引导"
        onClick={() => {
          setClosedKey(key);
          writeDismissed(key);
        }}
      />
    </section>
  );
}
