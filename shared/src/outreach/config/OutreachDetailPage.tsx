import { useEffect, useSyncExternalStore } from 'react';
import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import { navigation, subscribeRoute, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useOutreachContext } from '../store';
import { readOutreachAgentIdFromUrl } from '../workbench-url';
import { DiscardDialog } from './frame/DiscardDialog';
import { FormFrame } from './frame/FormFrame';
import styles from './frame/frame.module.css';
import { useLeaving } from './frame/use-leaving';
import { useOpened } from './frame/use-opened';

const toList = () => navigation.navigate(ROUTES.OUTREACH);

/** An assistant's form as a page of its own, also for one that is still to be created. */
export default function OutreachDetailPage() {
  const isNew = useCurrentRoutePath() === ROUTES.OUTREACH_NEW;
  const agentId = useSyncExternalStore(subscribeRoute, readOutreachAgentIdFromUrl);
  if (isNew) return <NewAssistant />;
  return agentId ? <Assistant key={agentId} id={agentId} /> : <EmptyNotice text="请先选择一个触达助手" />;
}

function NewAssistant() {
  const start = useOutreachContext((state) => state.initCreateForm);
  const isThere = useOutreachContext(({ editor }) => editor?.modalMode === 'create');
  useEffect(() => void start(), [start]);
  return <Form isThere={isThere} />;
}
const Assistant = ({ id }: { id: number }) => <Form isThere={useOpened(id, toList)} />;

function Form({ isThere }: { isThere: boolean }) {
  const leaving = useLeaving(toList);
  if (!isThere) return <LoadingComponent isModal={false} displayText="加载任务配置..." />;
  return (
    <section className={styles.page} aria-label="触达任务配置">
      <FormFrame onLeave={leaving.ask} />
      <DiscardDialog {...leaving.dialog} />
    </section>
  );
}
