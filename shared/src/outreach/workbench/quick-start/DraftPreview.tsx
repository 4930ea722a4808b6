import { RefreshCw, Sparkles } from 'lucide-react';
import { loadedData } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { useQuickStartContext, useQuickStartState } from './context';
import { DraftFields } from './DraftFields';
import { MailboxMissing } from './MailboxMissing';
import styles from './quick-start.module.css';

/** The generated draft, for the user to edit and confirm. */
export function DraftPreview() {
  const { quickStart, sources } = useQuickStartContext();
  const { source, sourceLabel, sampleCount } = useQuickStartState((state) => state.draft);
  const readiness = loadedData(sources.readiness);
  const generate = (newSource: 'kb' | 'prospects') => () => void quickStart.generate(newSource);
  return (
    <div className={styles.preview}>
      <header>
        <h2>确认触达配置预览</h2>
        <span className={styles.pill}>{sourceLabel}</span>
        {sampleCount > 0 ? <span className={styles.pill}>样本 {sampleCount} 家潜客</span> : null}
        <p>你可以直接编辑下方核心字段，或展开「更多配置」调整渠道与邮件模板，确认后即创建助手并启动计划。</p>
        {/* Appears in place of the button that has generated this draft: another press of Enter would replace it. */}
        <div data-tab-only="">
          {source === 'kb' && (readiness?.eligible_prospect_count ?? 0) > 0 ? (
            <Button size="small" onClick={generate('prospects')}>
              改用当前潜客生成
            </Button>
          ) : null}
          {source === 'prospects' && readiness?.kb_ready ? (
            <Button size="small" onClick={generate('kb')}>
              改用企业档案生成
            </Button>
          ) : null}
          <Button
            size="small"
            Icon={RefreshCw}
            onClick={generate(source === 'prospects' ? 'prospects' : 'kb')}
          >
            重新生成
          </Button>
        </div>
      </header>
      <MailboxMissing
        text="尚未绑定可用发信邮箱 · 当前可先确认并生成待审批触达计划，实际发送前再到工作台绑定邮箱即可。"
        action="去绑定发信邮箱"
      />
      <DraftFields isPreview />
      <footer>
        <Button onClick={quickStart.leavePreview}>返回重选</Button>
        <Button tone="primary" Icon={Sparkles} onClick={() => void quickStart.submit()}>
          确认并进入触达计划
        </Button>
      </footer>
    </div>
  );
}
