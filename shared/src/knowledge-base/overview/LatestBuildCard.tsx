import { overviewRunningHead } from '../build/progress';
import { buildStageLabel, buildStatusMeta, taskLastChangedAt, taskStatusIcon } from '../build/labels';
import { KbButton, KbCard, KbCardHeader, KbIcon, KbStateInline, kbToneVisual, useKbPalette } from '../kit';
import { fmtCount, fmtMonthDayTime, numOf } from '../kit/text-formats';
import { knowledgeBasePageCount } from '../view/groups';
import styles from './overview.module.css';
import type { KbOverviewPageProps } from './props';
import { Spinning } from './Spinning';

type Props = Pick<KbOverviewPageProps, 'overview' | 'task' | 'running' | 'onNavigate'>;

/** The latest build and the totals of sources and snippets. */
export function LatestBuildCard({ overview, task, running, onNavigate }: Props) {
  const pages = knowledgeBasePageCount(overview?.nav);
  const totals = [
    {
      value: `${fmtCount(numOf(overview?.stats?.sources))} 份资料`,
      note: pages > 0 ? `整理为 ${fmtCount(pages)} 个知识页面` : '还没有整理成页面',
    },
    { value: `${fmtCount(numOf(overview?.stats?.chunks))} 个知识片段`, note: '可在搜索里被检索到' },
  ];
  return (
    <KbCard padded>
      <KbCardHeader
        title="整理记录"
        subtitle="企业档案最近一次变化"
        actions={<KbButton label="全部记录" variant="ghost" small onPress={() => onNavigate('builds')} />}
      />
      {task ? (
        <LatestBuild task={task} running={running} />
      ) : (
        <KbStateInline title="还没有整理记录" description="第一次整理完成后，这里会显示时间和结果。" />
      )}
      <ul className={styles.totals}>
        {totals.map(({ value, note }) => (
          <li key={note}>
            <strong>{value}</strong>
            <small>{note}</small>
          </li>
        ))}
      </ul>
    </KbCard>
  );
}

function LatestBuild({ task, running }: { task: NonNullable<Props['task']>; running: boolean }) {
  const { label, tone } = buildStatusMeta(task.status, task.noop);
  const { fg, bg } = kbToneVisual(useKbPalette(), running ? 'warning' : tone);
  const head = running ? overviewRunningHead(task) : null;
  const icon = <KbIcon name={running ? 'refresh' : taskStatusIcon(task.status, task.noop)} size={15} />;
  return (
    <div className={styles.latest}>
      <span style={{ color: fg, background: bg }}>{running ? <Spinning>{icon}</Spinning> : icon}</span>
      <div>
        <strong>{head?.title ?? `${buildStageLabel(task.stage, task.mode)} · ${label}`}</strong>
        <p>{head?.subtitle ?? fmtMonthDayTime(taskLastChangedAt(task))}</p>
        {!head && task.message ? <p>{task.message}</p> : null}
      </div>
    </div>
  );
}
