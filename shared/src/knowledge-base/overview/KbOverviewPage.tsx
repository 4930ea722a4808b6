import { useMemo } from 'react';
import { KbButton, KbPageHead } from '../kit';
import { overviewRunningHead } from '../build/progress';
import { groupNav } from '../view/groups';
import { BuildBanner } from './BuildBanner';
import { useRenameField } from './CompanyName';
import { DirectoryCard } from './DirectoryCard';
import { DocumentCards } from './DocumentCards';
import { EntryCards } from './EntryCards';
import { HeroCard } from './HeroCard';
import { LatestBuildCard } from './LatestBuildCard';
import styles from './overview.module.css';
import type { KbOverviewPageProps } from './props';

const IDLE_HEAD = {
  title: '让澜策真正认识你的企业',
  subtitle: '从官网与资料中整理出的企业知识，用来生成客户画像、寻找买家、撰写开发信。',
};

/** The overview: company or running build, entries, documents, directory and latest build. */
export function KbOverviewPage(props: KbOverviewPageProps) {
  const { overview, task, running, onNavigate } = props;
  const renaming = useRenameField(props);
  const groups = useMemo(() => groupNav(overview?.nav), [overview?.nav]);
  return (
    <div className={styles.overview}>
      <KbPageHead
        eyebrow="企业档案"
        {...((running && overviewRunningHead(task)) || IDLE_HEAD)}
        actions={<Actions {...props} />}
      />
      {running ? <BuildBanner {...props} /> : <HeroCard {...props} renaming={renaming} />}
      <EntryCards {...props} />
      <header className={styles.sectionHead}>
        <h2>三份业务档案</h2>
        <KbButton
          label="全部档案"
          variant="ghost"
          small
          icon="arrow-right"
          iconPosition="right"
          onPress={() => onNavigate('deliverables')}
        />
      </header>
      <DocumentCards {...props} />
      <div className={styles.columns}>
        <DirectoryCard {...props} groups={groups} />
        <LatestBuildCard {...props} />
      </div>
    </div>
  );
}

function Actions(props: KbOverviewPageProps) {
  const {
    running,
    busy,
    writesDisabled,
    rebuildBlocked = false,
    onNavigate,
    onSupplement,
    onRebuild,
  } = props;
  const isLocked = busy || running || writesDisabled;
  return (
    <>
      <KbButton label="搜索档案" icon="search" onPress={() => onNavigate('search')} />
      <KbButton
        label={running ? '正在整理…' : '补充资料/网站'}
        icon="upload"
        disabled={isLocked}
        onPress={onSupplement}
      />
      {onRebuild ? (
        <KbButton
          label={running ? '正在整理…' : rebuildBlocked ? '重新构建次数已用完' : '重新构建'}
          icon="refresh"
          disabled={isLocked || rebuildBlocked}
          disabledLook={rebuildBlocked ? 'muted' : 'soft'}
          onPress={onRebuild}
        />
      ) : null}
    </>
  );
}
