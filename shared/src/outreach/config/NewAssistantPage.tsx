import { useEffect } from 'react';
import { LoadingComponent } from '@/design/controls/loading';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useOutreachContext } from '../store';
import { DiscardDialog } from './frame/DiscardDialog';
import { FormFrame } from './frame/FormFrame';
import styles from './frame/frame.module.css';
import { useLeaving } from './frame/use-leaving';

/** The form of an assistant that is still to be created. Saving leads to its own page. */
export default function NewAssistantPage() {
  const start = useOutreachContext((state) => state.initCreateForm);
  const isThere = useOutreachContext(({ editor }) => editor?.modalMode === 'create');
  const leaving = useLeaving(() => navigation.navigate(ROUTES.OUTREACH));
  useEffect(() => void start(), [start]);
  // Also for the moment in which it has been created and its page is not there yet.
  if (!isThere) return <LoadingComponent isModal={false} displayText="加载任务配置..." />;
  return (
    <section className={styles.page} aria-label="新建触达助手">
      <FormFrame onLeave={leaving.ask} />
      <DiscardDialog {...leaving.dialog} />
    </section>
  );
}
