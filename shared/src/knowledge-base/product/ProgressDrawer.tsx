import { IconButton } from '@/design/controls/button';
import { X } from 'lucide-react';
import type { KbOverview, KbTask } from '../api/records';
import { clockOf } from '../build-records/task-texts';
import { drawerSteps, drawerTitle } from '../build/progress';
import { stepGlyph } from '../build/labels';
import { KbBadge, KbButton, KbDrawer } from '../kit';
import { numOf } from '../kit/text-formats';
import { siteSkipReasonText } from '../sites/messages';
import { siteStatusView, siteTitle } from '../sites/status';
import { countDeliverables } from '../view/entries';
import styles from './product.module.css';

interface ProgressDrawerProps {
  visible: boolean;
  onClose: () => void;
  task: KbTask | null;
  overview: KbOverview;
  onOpenPages: () => void;
}

/** The progress of a build by step and by site. */
export function ProgressDrawer({ visible, onClose, task, overview, onOpenPages }: ProgressDrawerProps) {
  const existing = { ready: countDeliverables(overview), pages: numOf(overview.stats?.pages) };
  return (
    <KbDrawer visible={visible} onClose={onClose}>
      <div className={styles.progress}>
        <header>
          <div>
            <small>整理进度</small>
            <h2>{drawerTitle(task)}</h2>
          </div>
          <IconButton Icon={X} label="关闭进度" onClick={onClose} />
        </header>
        <p>可以先去浏览知识页面；进度会一直保留，刷新也不会中断。</p>
        <ol>
          {drawerSteps(task, existing).map(({ label, detail, state }) => (
            <li key={label} data-state={state || undefined}>
              <span aria-hidden>{stepGlyph(state)}</span>
              <div>
                <strong>{label}</strong>
                <small>{detail}</small>
              </div>
            </li>
          ))}
        </ol>
        {task?.sites?.length ? (
          <section>
            <h3>各站点进度</h3>
            {task.sites.map((site) => {
              const { used, allocated, reason } = site;
              const { label, tone, hint } = siteStatusView({}, site);
              const pagesText = allocated
                ? `已抓 ${used ?? 0} / 本轮分配 ${allocated}`
                : siteSkipReasonText(reason);
              const detail = hint ?? pagesText;
              return (
                <div key={site.url}>
                  <span>
                    <span className="sw-one-line">{siteTitle({ url: site.url })}</span>
                    {detail ? <small>{detail}</small> : null}
                  </span>
                  <KbBadge label={label} tone={tone} />
                </div>
              );
            })}
          </section>
        ) : null}
        <footer>
          <small>{task?.startedAt ? `开始于 ${clockOf(task.startedAt)}` : '刚刚开始'}</small>
          <KbButton label="先看知识目录 →" variant="ghost" small onPress={onOpenPages} />
        </footer>
      </div>
    </KbDrawer>
  );
}
